/*
 * Compares the shared price examples with exact amounts, then checks which clip lengths are
 * offered and when a picture has no estimate. The examples are computed while the fixture loads,
 * so the first test compares finished numbers.
 */
import { expect, test } from "vitest";
import { clipDurations, estimateImage } from "./estimates.ts";
import { EXAMPLES, kling } from "./examples.fixture.ts";
import { mediaModel, seedance } from "./fixtures.ts";

test.each(EXAMPLES)("the price of %s", (_, estimate, usd) => {
  expect(estimate).toBe(usd);
});

test("only lengths that are billed as such are offered, unless there are no others", () => {
  // This model is billed for at least 5 seconds, so 3 drops out. With [3, 4] nothing would remain,
  // and the list comes back whole.
  expect(clipDurations({ ...kling, durations: [3, 5, 10] })).toEqual([5, 10]);
  expect(clipDurations({ ...kling, durations: [3, 4] })).toEqual([3, 4]);
  expect(clipDurations(seedance)).toHaveLength(27);
});

test.each([
  ["a negative amount", { kind: "image", perImage: -1 }],
  [
    "a negative amount in text, though another applies",
    { kind: "image", perImage: 1, perTextToken: "-0.5" },
  ],
  ["an amount that does not read", { kind: "image", perImage: "soon" }],
  ["only a price for large ones", { kind: "image", perImageHigh: 1 }],
  ["another kind of price", { kind: "music", perClip: 1 }],
] as const)("a picture with %s has no estimate", (_, pricing) => {
  expect(estimateImage(mediaModel("image", "x/y", pricing), "1K", 0)).toBeNull();
});
