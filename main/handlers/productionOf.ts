import type { FolderState } from "../../shared/folder.ts";
import type { Production, Show } from "../../shared/records.ts";
import { withLists } from "../store/commands/handEdited.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import { inWords } from "./inWords.ts";

/** An episode that a press is about, as its folder holds it now. */
export interface FoundProduction {
  state: FolderState;
  production: Production;
  show: Show;
}

/** Fails, in the creator's words, where it is no longer there or does not read. */
export function productionOf(store: ProjectStore, id: string): FoundProduction {
  const state = store.state();
  // One that does not read is not among them: what is wrong with it is told below.
  const production = state.productions.find((one) => one.id === id) ?? store.production(id);
  if (!production) throw new Error(tm("errors.unknownProduction"));
  const { show } = state.file;
  if (!show) throw new Error(tm("errors.notAProject"));
  return { state, production: inWords(() => withLists(production)), show };
}
