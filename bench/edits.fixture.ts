/** What a creator does to a text of a show, from the hand to the next frame: in a small folder and in a large one. */
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import type { Folder } from "../main/store/commands/commands.fixture.ts";
import { openDesk, writeFolder } from "../main/store/desk.fixture.ts";
import { catalog } from "../renderer/takes/takes.fixture.ts";
import { EVENTS } from "../shared/bridge.ts";
import { hold, median } from "./limits.ts";
import { AT_NEXT_FRAME, inWindow } from "./window.fixture.ts";

const ROUNDS = 5;
const TIMES = 10;
/** Long enough for the window to take in the change before: a key is no slower for it. */
const REST_MS = 100;

interface Edits {
  folderOf(takes: number): Folder;
  /** The text that is written, as a selector. */
  field: string;
  /** The episode that is open. None: the show page is. */
  episode?: string;
  /** Whatever else is timed, by its name: what the page does. */
  more?: Record<string, string>;
}

/** In the page: how long it took from what is done to the frame that shows it. */
const timed = (does: string, shown = AT_NEXT_FRAME) => `new Promise((done) => {
  const start = performance.timeOrigin + performance.now();
  const tell = (end) => done(end - start);
  ${does}
  ${shown}
})`;

export const timeEdits = ({ folderOf, field, episode, more = {} }: Edits): Promise<void> =>
  inWindow(async (window, home, { answers }) => {
    const text = `document.querySelector(${JSON.stringify(field)})`;
    const steps = Object.entries({
      typing: timed(`document.execCommand("insertText", false, "a ");`),
      saving: timed(
        `${text}.blur();`,
        `const stop = mivo.onProject(() => { stop(); ${AT_NEXT_FRAME} });`,
      ),
      ...Object.fromEntries(Object.entries(more).map(([name, does]) => [name, timed(does)])),
    }).map(([name, script]) => ({ name, script }));
    const shows = [30, 3000].map((takes) => {
      const root = join(home, String(takes));
      writeFolder(root, folderOf(takes));
      const times = new Map(steps.map(({ name }) => [name, [] as number[]]));
      return { takes, root, desk: openDesk(root), times };
    });

    window.send(EVENTS.onCatalog, catalog);
    for (let round = 0; round < ROUNDS; round++) {
      for (const { root, desk, times } of shows) {
        const push = () => {
          // As the desk tells its window of a change.
          const view = {
            ...desk.store.glance(),
            rev: desk.rev(),
            folder: { writer: true },
          } as const;
          window.send(EVENTS.onProject, view);
        };
        answers.apply = (envelope) => {
          const answer = desk.applier.apply(envelope);
          push();
          return answer;
        };
        const opened = JSON.stringify(episode ? { root, id: episode } : null);
        await window.evaluate(
          `sessionStorage.setItem("mivo.show.episode", ${JSON.stringify(opened)})`,
        );
        push();
        await sleep(500);
        for (let n = 0; n < TIMES; n++) {
          await window.evaluate(`${text}.focus()`);
          for (const { name, script } of steps) {
            await sleep(REST_MS);
            times.get(name)?.push(Number(await window.evaluate(script)));
          }
        }
      }
    }

    const medianOf = (show: (typeof shows)[number] | undefined, name: string) =>
      median(show?.times.get(name) ?? []);
    for (const show of shows) {
      const told = steps.map(({ name }) => `${name} ${medianOf(show, name).toFixed(1)} ms`);
      console.log(`${show.takes} takes: ${told.join(", ")}`);
    }
    const [small, large] = shows;
    for (const { name } of steps) {
      const ratio = medianOf(large, name) / medianOf(small, name);
      hold(`${name} in a folder of 3,000 takes, over one of 30`, ratio, 2, " times");
    }
  });
