import { expect, test } from "vitest";
import type { Take } from "../records.ts";
import { heldOn } from "./held.ts";
import { take } from "./takes.fixture.ts";

const READ = "2026-01-01T12:00:00.000Z";
const before = { finishedAt: "2026-01-01T11:59:59.000Z" };
const after = { finishedAt: "2026-01-01T12:00:01.000Z" };
const settled = { settled: "not-billed", settledBy: "you" } as const;

test.each([
  ["a take on its way holds its estimate", [{ status: "running", estimateUsd: 0.123 }], 0.123],
  [
    "its bill counts before its estimate",
    [{ status: "running", costUsd: 0.2, costSource: "provider" }],
    0.2,
  ],
  ["the reading shows what ended before it", [before], 0],
  ["what ended after it holds what its card says", [{ ...after, estimateUsd: 0.123 }], 0.13],
  ["so does a take that may be billed", [{ ...after, status: "uncertain" }], 0.1],
  [
    "what the creator settled as not billed holds nothing",
    [{ ...after, status: "uncertain", ...settled }],
    0,
  ],
  ["another provider's takes are no matter", [{ status: "running", provider: "runware" }], 0],
  ["the last copy of a take counts", [{ status: "running" }, before], 0],
] satisfies [string, Partial<Take>[], number][])("%s", (_, takes, usd) => {
  expect(heldOn("openrouter", takes.map(take), READ)).toBe(usd);
});

test("without a reading only takes on their way are held", () => {
  expect(
    heldOn("openrouter", [take({ status: "running" }), take({ id: "gen_2" })], undefined),
  ).toBe(0.1);
});
