/** From a press on "Ends at" to the blocks in their new places: an episode of 60 shots, in a small folder and a large one. */
import { join } from "node:path";
import type { ShellWindow } from "../main/shell/types.ts";
import { shot, take } from "../main/store/commands/commands.fixture.ts";
import { openDesk, writeFolder } from "../main/store/desk.fixture.ts";
import { productionFile } from "../main/store/paths.ts";
import type { fakeBridge } from "../renderer/app/bridge.fixture.ts";
import { catalog } from "../renderer/takes/takes.fixture.ts";
import { EVENTS } from "../shared/bridge.ts";
import type { ProjectView } from "../shared/folder.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, median } from "./limits.ts";
import { AT_NEXT_FRAME, AT_NEXT_VIEW, inWindow } from "./window.fixture.ts";

const ROUNDS = 5;
/**
 * Even, so that the trims cancel out: five take a frame off and five put it back.
 */
const TRIMS = 10;
const SHOTS = 60;
/** The shots that are filmed: each has a take in either folder. */
const FILMED = 30;
const EPISODE = "prod_1";

/**
 * Puts an episode of 60 shots in place of the one in the large show. Both folders get the same
 * episode, so they differ only in what lies around it.
 */
function filmedShow(takes: number) {
  const folder = largeShow(takes);
  const episode = folder.productions().find(({ id }) => id === EPISODE);
  const shots = Array.from({ length: SHOTS }, (_, n) =>
    shot(`shot_1x${n}`, n < FILMED ? { selectedTake: `gen_${n}` } : {}),
  );
  const sequences = [{ id: "seq_one", title: "", summary: "", shots }];
  folder.put(productionFile(EPISODE), { ...episode, sequences });
  // Only these have a selected take. Each gets a record that links back to its shot, for `gen_0`
  // to `gen_29`.
  for (const { id, selectedTake } of shots.slice(0, FILMED)) {
    const clip = take(`${selectedTake}`, {
      kind: "video",
      links: { productionId: EPISODE, shotId: id, role: "clip" },
      output: { path: `media/lab/${selectedTake}.mp4`, mediaType: "video/mp4" },
    });
    folder.put(`generations/${selectedTake}.json`, clip);
  }
  return folder;
}

/** In the page: answers once there is such an element. */
const shown = (selector: string): string => `new Promise((tell) => {
  const look = () => {
    const element = document.querySelector(${JSON.stringify(selector)});
    if (element) tell(element);
    else requestAnimationFrame(look);
  };
  look();
})`;
/**
 * Waits for the element first, since the view may still be drawing. `void` keeps the answer empty.
 */
const press = (selector: string): string => `${shown(selector)}.then((one) => void one.click())`;

/** In the page: answers in milliseconds once the last shot's block is drawn in its new place. */
const trim = (direction: "less" | "more"): string => `(async () => {
  const last = [...document.querySelectorAll(".cutTimeline-block[aria-pressed]")].at(-1);
  const start = performance.timeOrigin + performance.now();
  const end = await new Promise((tell) => {
    const moves = new MutationObserver(() => {
      moves.disconnect();
      ${AT_NEXT_FRAME}
    });
    moves.observe(last, { attributeFilter: ["style"] });
    document.querySelector('[aria-label="Ends at: one frame ${direction}"]').click();
  });
  return end - start;
})()`;

// `measure` is hoisted, but the constants it reads are not: this call has to stay below them.
await inWindow(measure);

async function measure(
  window: ShellWindow,
  home: string,
  desk: ReturnType<typeof fakeBridge>,
): Promise<void> {
  // Every file counts as 5 seconds long, so no media has to exist on the disk.
  desk.answers.measure = (paths) => Object.fromEntries(paths.map((path) => [path, 5]));
  window.send(EVENTS.onCatalog, catalog);
  const shows = [FILMED, 3000].map((takes) => {
    const root = join(home, String(takes));
    writeFolder(root, filmedShow(takes));
    return { takes, root, times: [] as number[] };
  });

  // The folders take turns within each round, so a machine that slows down over time affects both.
  // Each gathers 5 * 10 = 50 times.
  for (let round = 0; round < ROUNDS; round++) {
    for (const { root, times } of shows) {
      // Opened anew each round, so that no round profits from what the last one had in memory.
      const { applier, store, rev } = openDesk(root);
      const view = (): ProjectView => ({ ...store.glance(), rev: rev(), folder: { writer: true } });
      // The new view goes out before the answer does, and it is this view that moves the blocks.
      desk.answers.apply = (envelope) => {
        const answer = applier.apply(envelope);
        window.send(EVENTS.onProject, view());
        return answer;
      };
      // Stringified twice: the inner call makes the text to be stored, the outer one turns that
      // text into a literal that can stand in the script below.
      const remembered = JSON.stringify(JSON.stringify({ root, id: EPISODE }));
      await window.evaluate(`sessionStorage.setItem("mivo.show.episode", ${remembered})`);
      // Not awaited yet: the page has to be listening before the view is sent, or `drawn` would
      // wait for a view that has already passed.
      const drawn = window.evaluate(AT_NEXT_VIEW);
      // The page listens by now.
      await window.evaluate("0");
      window.send(EVENTS.onProject, view());
      await drawn;
      await window.evaluate(press("#episode-step-cut"));
      // Selects the first block that isn't pressed. `trim` then watches the last one, which shifts
      // when an earlier shot changes its length.
      await window.evaluate(press('.cutTimeline-block[aria-pressed="false"]'));
      await window.evaluate(`${shown('[aria-label="Ends at: one frame less"]')}.then(() => {})`);
      for (let n = 0; n < TRIMS; n++) {
        // One at a time: each trim has to be drawn before the next press, or its time would
        // include the other's.
        times.push(Number(await window.evaluate(trim(n % 2 === 0 ? "less" : "more"))));
      }
    }
  }
  for (const { takes, times } of shows) {
    console.log(`${takes} takes: ${median(times).toFixed(1)} ms from the press to the moved block`);
  }
  // The median leaves out single slow frames: 16, 17 and 90 ms give 17.
  const [small = 0, large = 0] = shows.map(({ times }) => median(times));
  hold("a trim in a folder of 3,000 takes, over one in a folder of 30", large / small, 2, " times");
}
