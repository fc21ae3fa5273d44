// Gives each file of runs a screen of its own, so that none takes the focus from another's window.
import { afterAll } from "vitest";
import { openDisplay } from "../scripts/display.mjs";

afterAll(await openDisplay());
