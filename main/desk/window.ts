import { CANVAS } from "../../shared/canvas.ts";
import type { Shell, ShellWindow } from "../shell/types.ts";
import { tm } from "../strings/lookup.ts";

/** The desk's one window: how it opens, where its links go, and what happens when its page dies. */

export interface WindowDeps {
  shell: Shell;
  /** The window's index page. */
  page: string;
  /** Milliseconds on a clock. */
  now: () => number;
  quitting: () => boolean;
}

const CRASH_SPAN_MS = 60_000;
const CRASH_LIMIT = 2;

/** Answers the function that opens the window; its crashes are counted across windows. */
export function createWindowOpener({ shell, page, now, quitting }: WindowDeps): () => ShellWindow {
  let crashes: number[] = [];

  /** A page that keeps crashing is not reloaded in a loop: the second time, the creator decides. */
  async function bringBack(window: ShellWindow): Promise<void> {
    const time = now();
    crashes = [...crashes.filter((crash) => time - crash < CRASH_SPAN_MS), time];
    if (crashes.length >= CRASH_LIMIT) {
      const answer = await shell.message(window, {
        type: "error",
        message: tm("crash.title"),
        detail: tm("crash.loop"),
        buttons: [tm("crash.reload"), tm("crash.quit")],
      });
      if (answer === 1) return shell.quit();
    }
    if (!window.isDestroyed()) window.reload();
  }

  return () => {
    const window = shell.open({
      width: 1520,
      height: 960,
      minWidth: 1180,
      minHeight: 720,
      title: "Mivo",
      titleBar: "hidden",
      buttons: { x: 18, y: 17 },
      background: CANVAS,
      show: false,
      page,
    });
    window.on("readyToShow", () => window.show());
    window.on("newWindow", (url) => {
      if (new URL(url).protocol === "https:") shell.openExternal(url).catch(() => {});
    });
    window.on("pageGone", ({ reason }) => {
      if (reason !== "clean-exit" && !quitting() && !window.isDestroyed()) void bringBack(window);
    });
    return window;
  };
}
