/** A small application on the shell, which says what it is told, one line each. */
import { setTimeout as sleep } from "node:timers/promises";
import { createChromiumShell } from "../../main/shell/chromium/index.ts";
import { WINDOW } from "./page.ts";

const {
  MIVO_CHROMIUM = "chromium",
  APP_PATH = "",
  BRIDGE = "",
  PAGE = "",
  HOLD,
  FAULT,
  LATE,
} = process.env;
let held = false;
const say = (words: string) => process.stdout.write(`${words}\n`);

const shell = createChromiumShell({
  appPath: APP_PATH,
  resourcesPath: APP_PATH,
  packaged: false,
  bridgeScript: BRIDGE,
  browser: MIVO_CHROMIUM,
});
shell.appendSwitch("use-mock-keychain");
if (!shell.lockInstance()) {
  say("another runs");
  shell.exit(0);
}
shell.answerSync("pb:boot", () => ({}));
for (const event of ["secondInstance", "beforeQuit", "willQuit", "windowAllClosed"] as const) {
  shell.on(event, () => say(event));
}
shell.on("secondInstance", () => {
  if (FAULT) throw new Error("a listener failed");
});
shell.on("windowAllClosed", () => shell.quit());
// The window asks for its page long before it is opened.
if (LATE) shell.prepareWindow(WINDOW);
shell.on("ready", async () => {
  say(`ready ${shell.paths.userData}`);
  if (LATE) await sleep(2000);
  const window = shell.open({
    ...WINDOW,
    show: false,
    page: PAGE,
  });
  window.on("readyToShow", () => say("readyToShow"));
  window.on("loaded", async () => {
    const starts = await window.evaluate(
      "localStorage.starts = 1 + Number(localStorage.starts ?? 0)",
    );
    say(`start ${starts}`);
  });
  window.on("closed", () => say("closed"));
  // As by the window's own button.
  process.on("SIGUSR2", () => window.evaluate("setTimeout(close); 0"));
  window.on("close", (event) => {
    say("close");
    if (FAULT && !held) {
      held = true;
      throw new Error("a listener failed");
    }
    // Held once: the next request passes.
    if (HOLD && !held) event.prevent();
    held = true;
  });
});
