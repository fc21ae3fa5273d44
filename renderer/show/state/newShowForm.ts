import { createKeptStore } from "../../app/keptStore.ts";
import { createModuleStore } from "../../app/moduleStore.ts";
import type { NewShowForm } from "../rules/newShow.ts";

/** What was chosen for a show that is not made yet: whoever leaves New show finds it there again. */
export const newShowForm = createKeptStore<NewShowForm | null>("newShow", null);

/** Whether its folder is being made, also after the screen that asked for it was left. */
export const makingShow = createModuleStore(false);
