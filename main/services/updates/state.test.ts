/*
 * Puts single events and fixed facts to the pure update functions and compares what comes back.
 * The first table sends one event through `reduce`; the second gives the same state and facts to
 * both verdicts, because a quit builds on the restart's answer. No file, client or real clock
 * takes part, since the time is handed in as text.
 */
import { expect, test } from "vitest";
import type { UpdateState } from "../../../shared/updates.ts";
import {
  type InstallFacts,
  initialState,
  quitVerdict,
  reduce,
  restartVerdict,
  type UpdateEvent,
} from "./state.ts";

const START = initialState({ current: "1.0.0", ring: "latest", mode: "on", auto: true });
const READY = { ...START, downloaded: "1.1.0" };
const NOW = "2026-01-01T00:00:00.000Z";

// A row names only the fields it cares about: `toMatchObject` passes over the rest, so a change to
// an unnamed field goes unnoticed here.
test.each<[string, UpdateState, UpdateEvent, Partial<UpdateState>]>([
  [
    "a check forgets the last error",
    { ...START, error: "x" },
    { type: "checking" },
    { error: null },
  ],
  [
    "the version that is ready is found again",
    READY,
    { type: "available", version: "1.1.0" },
    { outcome: "downloading", available: "1.1.0", downloaded: "1.1.0", checkedAt: NOW },
  ],
  [
    "a later one takes the place of the one that is ready",
    READY,
    { type: "available", version: "1.2.0" },
    { available: "1.2.0", downloaded: null },
  ],
  [
    "it has arrived",
    { ...START, available: "1.2.0" },
    { type: "downloaded", version: "1.2.0" },
    { outcome: "up-to-date", available: null, downloaded: "1.2.0" },
  ],
  [
    "a version that was withdrawn",
    READY,
    { type: "notAvailable" },
    { outcome: "up-to-date", downloaded: null, checkedAt: NOW },
  ],
  [
    "an installation that failed leaves the version ready",
    { ...READY, installing: true },
    { type: "error", message: "no room" },
    { outcome: "error", installing: false, error: "no room", downloaded: "1.1.0" },
  ],
])("%s", (_, state, event, change) => {
  expect(reduce(state, event, NOW)).toMatchObject(change);
});

const IDLE = { running: false, packaged: true };

// The first row shows the order of the reasons: with no version ready and jobs running, the
// missing version is named. The last row is where the verdicts part: an installation under way
// still allows a restart, but a quit must pass.
test.each<[UpdateState, InstallFacts, string, "quit" | "install"]>([
  [START, { running: true, packaged: true }, "nothing-ready", "quit"],
  [READY, { running: true, packaged: true }, "jobs-running", "quit"],
  [READY, { running: false, packaged: false }, "development", "quit"],
  [READY, IDLE, "", "install"],
  [{ ...READY, installing: true }, IDLE, "", "quit"],
])("what a restart and a quit do (%#)", (state, facts, reason, onQuit) => {
  expect(restartVerdict(state, facts)).toEqual(reason ? { ok: false, reason } : { ok: true });
  expect(quitVerdict(state, facts)).toBe(onQuit);
});
