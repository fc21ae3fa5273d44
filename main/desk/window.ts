import { FINISH_CHANGES } from "../../shared/bridge.ts";
import { SAFE_FIRST } from "../runner/quitSheet.ts";
import type { Preventable, Shell, ShellWindow } from "../shell/types.ts";
import { sleep } from "../sleep.ts";
import { tm } from "../strings/lookup.ts";
import { WINDOW_GROUND } from "./windowGround.ts";

/** The desk's one window: how it opens and comes forward, where its links go, and what happens when its page dies. */

export interface WindowDeps {
  shell: Shell;
  /** The window's index page. */
  page: string;
  /** Milliseconds on a clock. */
  now(): number;
  quitting(): boolean;
  /** May keep the window open, where closing it ends the desk. */
  askToQuit(event: Preventable): void;
  /** Told of each window before its page loads. */
  opened(window: ShellWindow): void;
}

export interface DeskWindow {
  /** None while it is closed. */
  current(): ShellWindow | null;
  openWindow(): ShellWindow;
  /** Over whatever the creator works in now; nothing without a window. */
  bringForward(): void;
  /** Brings the window forward, opened anew where there is none, and then runs what concerns it. */
  withWindow(run?: () => void): void;
  /** Whether the creator looks at it. */
  inFront(): boolean;
  /**
   * Has the page save what is being written, before its folder is left. False where a text could not be saved: the
   * creator is shown why, and nothing is left. Asked again soon after that, it lets them go.
   */
  finishChanges(): Promise<boolean>;
}

const CRASH_SPAN_MS = 60_000;
const CRASH_LIMIT = 2;
const FINISH_MS = 2000;
/** Later, it may be another text that can't be saved. */
const HELD_SPAN_MS = 60_000;

export function createDeskWindow(deps: WindowDeps): DeskWindow {
  const { shell, page, now, quitting, askToQuit, opened } = deps;
  let win: ShellWindow | null = null;
  let crashes: number[] = [];
  let finishing: Promise<boolean> | undefined;
  /** When the creator was last shown a text that could not be saved. */
  let heldAt = Number.NEGATIVE_INFINITY;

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
        ...SAFE_FIRST,
      });
      if (answer === 1) return shell.quit();
    }
    if (!window.isDestroyed()) window.reload();
  }

  function closeFinished(window: ShellWindow): (event: Preventable) => void {
    let isFinished = false;
    return (event) => {
      if (isFinished || quitting()) return;
      event.prevent();
      void finishChanges().then((finished) => {
        isFinished = finished;
        if (finished) window.close();
      });
    };
  }

  function guardWindow(window: ShellWindow): void {
    // On a Mac the desk goes on without its window.
    window.on("close", shell.facts.platform === "darwin" ? closeFinished(window) : askToQuit);
    window.on("pageGone", ({ reason }) => {
      if (reason !== "clean-exit" && !quitting() && !window.isDestroyed()) void bringBack(window);
    });
  }

  function openWindow(): ShellWindow {
    const window = shell.open({
      ...WINDOW_GROUND,
      minWidth: 1180,
      minHeight: 720,
      title: "Mivo",
      titleBar: "hidden",
      buttons: { x: 18, y: 17 },
      show: false,
      page,
    });
    win = window;
    window.on("readyToShow", () => window.show());
    window.on("newWindow", (url) => {
      if (new URL(url).protocol === "https:") shell.openExternal(url).catch(() => {});
    });
    window.on("closed", () => {
      win = null;
    });
    guardWindow(window);
    opened(window);
    return window;
  }

  function bringForward(): void {
    if (!win) return;
    if (win.isMinimized()) win.restore();
    shell.showApp();
    win.show();
    if (!win.isFocused()) shell.focusApp();
  }

  /** Whoever presses twice has not been shown yet why the first press was held. */
  function finishChanges(): Promise<boolean> {
    finishing ??= askPage().finally(() => {
      finishing = undefined;
    });
    return finishing;
  }

  async function askPage(): Promise<boolean> {
    // A page that is gone or hangs has nothing more to save.
    const finished = win?.evaluate(`globalThis.${FINISH_CHANGES}?.()`).catch(() => true);
    const isRefused = (await Promise.race([finished, sleep(FINISH_MS)])) === false;
    if (!isRefused || now() - heldAt < HELD_SPAN_MS) {
      heldAt = Number.NEGATIVE_INFINITY;
      return true;
    }
    heldAt = now();
    bringForward();
    return false;
  }

  return {
    current: () => win,
    openWindow,
    bringForward,
    withWindow(run = () => {}) {
      if (!win) return void openWindow().on("readyToShow", run);
      bringForward();
      run();
    },
    inFront: () => win?.isVisible() === true && win.isFocused(),
    finishChanges,
  };
}
