/** From main's push of one changed take to the window's next frame, in a small folder and in a large one. */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { createOpenFolder } from "../main/desk/openFolder.ts";
import { createChromiumShell } from "../main/shell/chromium/index.ts";
import type { ShellWindow } from "../main/shell/types.ts";
import { take } from "../main/store/commands/fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { fakeBridge } from "../renderer/app/bridge.fixture.ts";
import { openDisplay } from "../scripts/display.mjs";
import { CHANNELS, EVENTS, SYNC } from "../shared/bridge.ts";
import { CANVAS } from "../shared/canvas.ts";
import type { ProjectView } from "../shared/folder.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, median } from "./limits.ts";

const ROUNDS = 5;
const PUSHES = 20;
const REST_MS = 20;

/** Answers when the frame after the next view is drawn, by the clock that this process reads too. */
const NEXT_FRAME = `new Promise((tell) => {
  const stop = mivo.onProject(() => {
    stop();
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => tell(performance.timeOrigin + performance.now());
      port2.postMessage("");
    });
  });
})`;

const home = mkdtempSync(join(tmpdir(), "mivo-push-"));
const closeDisplay = await openDisplay();
const shell = createChromiumShell({
  appPath: process.cwd(),
  resourcesPath: join(process.cwd(), "resources"),
  packaged: false,
  bridgeScript: join("dist", "bridge.js"),
  browser: process.env.MIVO_CHROMIUM ?? "chromium",
});
shell.setUserData(join(home, "profile"));
shell.appendSwitch("use-mock-keychain");
const desk = fakeBridge();
shell.answerSync(SYNC.boot, () => desk.mivo.boot);
for (const [method, channel] of Object.entries(CHANNELS)) {
  shell.handle(channel, Reflect.get(desk.answers, method));
}
shell.on("ready", async () => {
  const window = shell.open({
    ...{ width: 1520, height: 960, minWidth: 1180, minHeight: 720 },
    ...{ title: "Mivo", titleBar: "hidden", buttons: { x: 18, y: 17 }, background: CANVAS },
    show: true,
    page: join(process.cwd(), "dist", "renderer", "index.html"),
  });
  await new Promise<void>((resolve) => window.on("loaded", resolve));
  await measure(window);
  shell.quit();
});
process.once("exit", () => {
  closeDisplay();
  rmSync(home, { recursive: true, force: true, maxRetries: 5 });
});

async function measure(window: ShellWindow): Promise<void> {
  const folder = createOpenFolder(() => {});
  const shows = [30, 3000].map((takes) => {
    const root = join(home, String(takes));
    writeFolder(root, largeShow(takes));
    return { takes, root, reading: [] as number[], drawing: [] as number[] };
  });

  async function push(view: ProjectView): Promise<number> {
    const drawn = window.evaluate(NEXT_FRAME);
    // The page listens by now, and rests as long in either folder.
    await window.evaluate("0");
    await sleep(REST_MS);
    const start = performance.timeOrigin + performance.now();
    window.send(EVENTS.onProject, view);
    return Number(await drawn) - start;
  }

  for (let round = 0; round < ROUNDS; round++) {
    for (const { root, reading, drawing } of shows) {
      const store = folder.enter(root, { writer: true });
      await push(folder.view());
      for (let n = 0; n < PUSHES; n++) {
        store.saveGeneration(take(`gen_${n}`, { phase: String(round) }));
        await sleep(REST_MS);
        const start = performance.now();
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
  const [small = 0, large = 0] = shows.map(({ drawing }) => median(drawing));
  hold("a push in a folder of 3,000 takes, over one in a folder of 30", large / small, 2, " times");
}
