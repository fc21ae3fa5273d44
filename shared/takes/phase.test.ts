import { expect, test } from "vitest";
import type { Take } from "../records.ts";
import { takePhase } from "./phase.ts";
import { take } from "./takes.fixture.ts";

const NOW = Date.parse("2026-01-01T12:00:00Z");
const sent = (minutes: number): Partial<Take> => ({
  remote: { id: "job", submittedAt: new Date(NOW - minutes * 60_000).toISOString() },
});

test.each([
  [{ status: "submitting" }, { code: "sending" }],
  [{ status: "running" }, { code: "developing" }],
  [{ status: "running", phase: "In queue" }, { code: "queued" }],
  [{ status: "running", phase: " in-progress " }, { code: "developing" }],
  [
    { status: "running", phase: "Rendering frames" },
    { code: "developing", unknown: "Rendering frames" },
  ],
  [
    { status: "submitting", phase: "constructor" },
    { code: "developing", unknown: "constructor" },
  ],
  [{ status: "running", phase: "paused: the service is down" }, { code: "paused" }],
  [{ status: "running", phase: "queued", ...sent(44) }, { code: "queued" }],
  [{ status: "running", phase: "queued", ...sent(46) }, { code: "paused" }],
  [{ status: "succeeded", phase: "queued" }, null],
] satisfies [Partial<Take>, unknown][])("%o", (members, phase) => {
  expect(takePhase(take(members), NOW)).toEqual(phase);
});
