import { EVENTS, type EventChannel } from "../../shared/bridge.ts";
import type { ShellWindow } from "../shell/types.ts";

/** Tells the window what happens. Without a window nobody is told: the next one begins with the whole state. */
export interface Sender {
  send<Payload>(channel: EventChannel<Payload>, payload: Payload): void;
  /** The window that is told from here on. */
  follow(window: ShellWindow): void;
}

export function createSender(): Sender {
  let window: ShellWindow | null = null;
  let isThere = false;
  /** Views are large, and of those that a page missed the last one tells all. */
  let missed: unknown;

  return {
    send(channel, payload) {
      if (channel === EVENTS.onProject && !isThere) missed = payload;
      else window?.send(channel, payload);
    },
    follow(next) {
      window = next;
      isThere = false;
      missed = undefined;
      next.on("loaded", () => {
        isThere = true;
        if (missed) next.send(EVENTS.onProject, missed);
        missed = undefined;
      });
      next.on("pageGone", () => {
        isThere = false;
      });
      next.on("closed", () => {
        if (window === next) window = null;
      });
    },
  };
}
