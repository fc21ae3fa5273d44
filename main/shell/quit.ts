import { type Emitter, goesOn } from "./emitter.ts";
import type { ApplicationEvents, ShellWindow } from "./types.ts";

export interface Quit {
  quit(): void;
  /** Told when the last window has closed. */
  allClosed(): void;
}

/** The order in which an application quits, up to its `end`. */
export function createQuit(
  events: Emitter<ApplicationEvents>,
  windows: () => readonly ShellWindow[],
  end: () => void,
): Quit {
  let quitting = false;

  /** False when a listener keeps the application open. */
  function closeAll(): boolean {
    if (!goesOn((event) => events.emit("beforeQuit", event))) return false;
    for (const window of windows()) {
      window.close();
      if (!window.isDestroyed()) return false;
    }
    return true;
  }

  return {
    quit() {
      if (quitting) return;
      quitting = true;
      let closed = false;
      try {
        closed = closeAll();
      } finally {
        // Also after a listener that failed: the next request asks again.
        quitting = closed;
      }
      if (!closed) return;
      try {
        events.emit("willQuit");
      } finally {
        end();
      }
    },
    allClosed() {
      if (!quitting) events.emit("windowAllClosed");
    },
  };
}
