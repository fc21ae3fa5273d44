// A virtual screen for windows that open where there is none, and how somebody elsewhere sees it.
import { spawn } from "node:child_process";
import { once } from "node:events";
import { setTimeout as sleep } from "node:timers/promises";
import { hasDisplay } from "./setup.mjs";

/** Puts a display into this process's environment when it has none; the answer ends it. */
export async function openDisplay({ detached = false } = {}) {
  if (hasDisplay()) return () => {};
  // Xvfb itself finds a free number and tells it.
  const options = ["-displayfd", "1", "-screen", "0", "1680x1050x24", "-nolisten", "tcp"];
  const screen = spawn("Xvfb", options, { stdio: ["ignore", "pipe", "ignore"], detached });
  const [number] = await Promise.race([
    once(screen.stdout, "data"),
    once(screen, "exit").then(() => {
      throw new Error("Xvfb ended without opening a display.");
    }),
  ]);
  process.env.DISPLAY = `:${String(number).trim()}`;
  return () => {
    screen.kill();
  };
}

/** Where there is no display: a screen that lasts as long as this process, with a picture of it kept in a file. */
export async function openPicturedDisplay(/** @type {string} */ picture) {
  // An interrupt in the terminal is for the desk alone, which may still ask in its window.
  const closeDisplay = await openDisplay({ detached: true });
  const { DISPLAY = "" } = process.env;
  const grab = ["-f", "x11grab", "-framerate", "1", "-i", DISPLAY];
  const write = ["-update", "1", "-atomic_writing", "1", "-y", picture];
  const camera = spawn("ffmpeg", [...grab, ...write], { stdio: "ignore", detached: true });
  process.on("exit", () => {
    camera.kill();
    closeDisplay();
  });
  // Until the desk listens for these, each would end this process without its "exit".
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) {
    process.on(signal, () => {
      if (process.listenerCount(signal) === 1) process.exit(1);
    });
  }
}

/** The address at which a browser shows the window and presses and types in it, once the window is there. */
export async function inspectorAddress(/** @type {string} */ port) {
  const host = `127.0.0.1:${port}`;
  for (;;) {
    /** @type {{ id: string, type: string, url: string }[]} Empty until Chromium answers. */
    const pages = await fetch(`http://${host}/json/list`)
      .then(async (answer) => JSON.parse(await answer.text()))
      .catch(() => []);
    const page = pages.find(
      ({ type, url }) => type === "page" && url.startsWith("http://127.0.0.1:"),
    );
    if (page) {
      return `http://${host}/devtools/inspector.html?ws=${host}/devtools/page/${page.id}&remoteFrontend=true`;
    }
    await sleep(500);
  }
}
