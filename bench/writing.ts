/** A key typed in the plan, and a text's way through main back to the screen, in a small folder and in a large one. */
import { timeEdits } from "./edits.fixture.ts";
import { largeShow } from "./largeShow.fixture.ts";

await timeEdits({ folderOf: largeShow, field: "ol textarea" });
