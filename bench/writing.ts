/** A key typed in the plan, and a text's way through main back to the screen, in a small folder and in a large one. */
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import type { ShellWindow } from "../main/shell/types.ts";
import { openDesk, writeFolder } from "../main/store/desk.fixture.ts";
import type { fakeBridge } from "../renderer/app/bridge.fixture.ts";
import { EVENTS } from "../shared/bridge.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, median } from "./limits.ts";
import { AT_NEXT_FRAME, inWindow } from "./window.fixture.ts";

const ROUNDS = 5;
const TEXTS = 10;
const REST_MS = 20;

const FIELD = `document.querySelector("ol textarea")`;

/** Each answers how long it took to the frame that shows it. */
const type = (text: string) => `new Promise((done) => {
  const field = ${FIELD};
  field.focus();
  const start = performance.timeOrigin + performance.now();
  const tell = (end) => done(end - start);
  document.execCommand("insertText", false, ${JSON.stringify(text)});
  ${AT_NEXT_FRAME}
})`;
const LEAVE = `new Promise((done) => {
  const start = performance.timeOrigin + performance.now();
  const tell = (end) => done(end - start);
  const stop = mivo.onProject(() => {
    stop();
    ${AT_NEXT_FRAME}
  });
  ${FIELD}.blur();
})`;

await inWindow(measure);

async function measure(
  window: ShellWindow,
  home: string,
  { answers }: ReturnType<typeof fakeBridge>,
): Promise<void> {
  const shows = [30, 3000].map((takes) => {
    const root = join(home, String(takes));
    writeFolder(root, largeShow(takes));
    return { takes, desk: openDesk(root), typing: [] as number[], saving: [] as number[] };
  });
  for (let round = 0; round < ROUNDS; round++) {
    for (const { desk, typing, saving } of shows) {
      const push = () => {
        const view = { ...desk.store.state(), rev: desk.rev(), folder: { writer: true } } as const;
        window.send(EVENTS.onProject, view);
      };
      answers.apply = (envelope) => {
        const answer = desk.applier.apply(envelope);
        push();
        return answer;
      };
      push();
      await sleep(500);
      for (let n = 0; n < TEXTS; n++) {
        typing.push(Number(await window.evaluate(type(`${round}.${n} `))));
        await sleep(REST_MS);
        saving.push(Number(await window.evaluate(LEAVE)));
        await sleep(REST_MS);
      }
    }
  }
  for (const { takes, typing, saving } of shows) {
    const [typed, saved] = [typing, saving].map((times) => median(times).toFixed(1));
    console.log(`${takes} takes: a key is seen after ${typed} ms, a saved text after ${saved} ms`);
  }
  for (const what of ["typing", "saving"] as const) {
    const [small = 0, large = 0] = shows.map((show) => median(show[what]));
    hold(`${what} in a folder of 3,000 takes, over one of 30`, large / small, 2, " times");
  }
}
