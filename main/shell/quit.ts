import { type Emitter, goesOn } from "./emitter.ts";
import type { ApplicationEvents, ShellWindow } from "./types.ts";

/** The order in which an application quits; false when a listener kept it open. */
export function quitInOrder(
  events: Emitter<ApplicationEvents>,
  windows: readonly ShellWindow[],
): boolean {
  if (!goesOn((event) => events.emit("beforeQuit", event))) return false;
  for (const window of windows) {
    window.close();
    if (!window.isDestroyed()) return false;
  }
  events.emit("willQuit");
  return true;
}
