/*
 * Keeps the update state and the rules for acting on it as pure functions, so the caller owns the
 * clock, the client and the publishing. Client events pass through `reduce`, which returns a new
 * state and leaves the old one untouched. The verdicts then read `downloaded` and `installing`
 * from that state, together with facts asked for at that moment.
 */
import type { InstallAnswer, UpdateState } from "../../../shared/updates.ts";

/** What is known of updates, and what it allows. */

export type UpdateEvent =
  | { type: "checking" | "notAvailable" | "installing" }
  | { type: "available" | "downloaded"; version: string }
  | { type: "error"; message: string };

export type KnownAtStart = Pick<UpdateState, "current" | "ring" | "mode" | "auto">;

export const initialState = (known: KnownAtStart): UpdateState => ({
  ...known,
  outcome: "idle",
  available: null,
  downloaded: null,
  checkedAt: null,
  installing: false,
  error: null,
});

export function reduce(state: UpdateState, event: UpdateEvent, now: string): UpdateState {
  switch (event.type) {
    case "checking":
      return { ...state, outcome: "checking", error: null };
    case "available": {
      const { version } = event;
      // With 1.1.0 ready, finding 1.1.0 again keeps it ready, while finding 1.2.0 clears it: a
      // restart is then answered "nothing-ready" until 1.2.0 has arrived.
      const downloaded = state.downloaded === version ? version : null;
      return { ...state, outcome: "downloading", available: version, downloaded, checkedAt: now };
    }
    case "notAvailable":
      return { ...state, outcome: "up-to-date", available: null, downloaded: null, checkedAt: now };
    case "downloaded": {
      const { version: downloaded } = event;
      return { ...state, outcome: "up-to-date", available: null, downloaded, checkedAt: now };
    }
    case "installing":
      return { ...state, installing: true, error: null };
    case "error":
      // `downloaded` stays, so a failed installation can be tried again, and `checkedAt` keeps the
      // time of the last answer.
      return { ...state, outcome: "error", installing: false, error: event.message };
  }
}

export interface InstallFacts {
  /** Whether ending the desk now would cut work. */
  running: boolean;
  packaged: boolean;
}

/** Whether the creator's wish to restart can be followed. */
export function restartVerdict(
  { downloaded }: UpdateState,
  { running, packaged }: InstallFacts,
): InstallAnswer {
  // The first reason that applies is the one given, so running jobs are named only when there is a
  // version to install.
  if (downloaded === null) return { ok: false, reason: "nothing-ready" };
  if (running) return { ok: false, reason: "jobs-running" };
  return packaged ? { ok: true } : { ok: false, reason: "development" };
}

/** What a quit does with a new version. */
export const quitVerdict = (state: UpdateState, facts: InstallFacts): "quit" | "install" =>
  !state.installing && restartVerdict(state, facts).ok ? "install" : "quit";
