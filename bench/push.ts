/** From main's push of one changed take to the window's next frame, in a small folder and in a large one. */
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { createOpenFolder } from "../main/desk/openFolder.ts";
import type { ShellWindow } from "../main/shell/types.ts";
import { take } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { EVENTS } from "../shared/bridge.ts";
import type { ProjectView } from "../shared/folder.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, median } from "./limits.ts";
import { AT_NEXT_VIEW, inWindow } from "./window.fixture.ts";

const ROUNDS = 5;
const PUSHES = 20;
const REST_MS = 20;

// The function below is hoisted, but the constants above are not: they have to stand before this
// call.
await inWindow(measure);

async function measure(window: ShellWindow, home: string): Promise<void> {
  const folder = createOpenFolder(() => {});
  const shows = [30, 3000].map((takes) => {
    const root = join(home, String(takes));
    writeFolder(root, largeShow(takes));
    return { takes, root, reading: [] as number[], drawing: [] as number[] };
  });

  // Gives the milliseconds from sending a view to the frame that shows it. The page is asked for
  // its next view before one is sent, or the answer could miss it.
  async function push(view: ProjectView): Promise<number> {
    const drawn = window.evaluate(AT_NEXT_VIEW);
    // The page listens by now, and rests as long in either folder.
    await window.evaluate("0");
    await sleep(REST_MS);
    // Counted from the epoch, as the page's clock has another origin than this process.
    const start = performance.timeOrigin + performance.now();
    window.send(EVENTS.onProject, view);
    return Number(await drawn) - start;
  }

  for (let round = 0; round < ROUNDS; round++) {
    for (const { root, reading, drawing } of shows) {
      const store = folder.enter(root, { writer: true });
      // The first view after a change of folder swaps the whole show, so its time is not kept.
      await push(folder.view());
      for (let n = 0; n < PUSHES; n++) {
        // Takes 0 to 19 are in the small folder too, so a push replaces a record and adds none.
        // The round as phase makes it differ from the round before.
        store.saveGeneration(take(`gen_${n}`, { phase: String(round) }));
        await sleep(REST_MS);
        const start = performance.now();
        // Reading the folder is timed apart from the push, so the drawing times hold none of it.
        const view = folder.view();
        reading.push(performance.now() - start);
        drawing.push(await push(view));
      }
    }
  }
  for (const { takes, reading, drawing } of shows) {
    const [read, drawn] = [reading, drawing].map((times) => median(times).toFixed(1));
    console.log(
      `${takes} takes: main reads the folder in ${read} ms, then ${drawn} ms to the frame`,
    );
  }
  // Only the drawing is held to a limit: 8 ms and 15 ms give 1.88 and pass. The reading is just
  // printed.
  const [small = 0, large = 0] = shows.map(({ drawing }) => median(drawing));
  hold("a push in a folder of 3,000 takes, over one in a folder of 30", large / small, 2, " times");
}
