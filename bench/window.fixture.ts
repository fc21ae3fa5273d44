/** The built window on a desk that answers as a measurement has it, in a process and on a screen of its own. */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createChromiumShell } from "../main/shell/chromium/index.ts";
import type { ShellWindow } from "../main/shell/types.ts";
import { fakeBridge } from "../renderer/app/bridge.fixture.ts";
import { openDisplay } from "../scripts/display.mjs";
import { CHANNELS, SYNC } from "../shared/bridge.ts";
import { CANVAS } from "../shared/canvas.ts";

/** In the page: once the next frame is drawn, `tell` is called with the time of the clock that main reads too. */
export const AT_NEXT_FRAME = `requestAnimationFrame(() => {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => tell(performance.timeOrigin + performance.now());
  port2.postMessage("");
});`;

/** In the page: answers when the frame after the next view of the folder is drawn. */
export const AT_NEXT_VIEW = `new Promise((tell) => {
  const stop = mivo.onProject(() => {
    stop();
    ${AT_NEXT_FRAME}
  });
})`;

/** `home` is a folder for the shows that are measured. */
export async function inWindow(
  measure: (
    window: ShellWindow,
    home: string,
    desk: ReturnType<typeof fakeBridge>,
  ) => Promise<void>,
): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), "mivo-window-"));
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
    shell.handle(channel, (...args) => Reflect.get(desk.answers, method)(...args));
  }
  shell.on("ready", async () => {
    const window = shell.open({
      ...{ width: 1520, height: 960, minWidth: 1180, minHeight: 720 },
      ...{ title: "Mivo", titleBar: "hidden", buttons: { x: 18, y: 17 }, background: CANVAS },
      show: true,
      page: join(process.cwd(), "dist", "renderer", "index.html"),
    });
    await new Promise<void>((resolve) => window.on("loaded", resolve));
    await measure(window, home, desk);
    shell.quit();
  });
  process.once("exit", () => {
    closeDisplay();
    rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  });
}
