/*
 * Checks in a window of 1000 by 600 where a panel 200 wide lands beside its anchor, and how far it
 * may grow.
 */
import { expect, test } from "vitest";
import { placeFloating, placeSteadily } from "./placeFloating.ts";

const window = { width: 1000, height: 600 };
const anchorAt = (left: number, top: number, height = 32) => ({
  left,
  top,
  right: left + 100,
  bottom: top + height,
});

// With the anchor at 100 to 132, the top is 132 + 8 = 140 and 600 - 132 - 16 = 452 remain. An
// anchor at 400 leaves 152 below and 384 above, so "roomier" goes above although 100 would fit
// below.
test.each([
  ["below, at the anchor's left edge", anchorAt(50, 100), 300, "below", [50, 140, 452]],
  ["above, where there is room", anchorAt(50, 468), 300, "below", [50, 160, 452]],
  ["cut, on the larger side", anchorAt(50, 90, 410), 300, "below", [50, 508, 84]],
  ["where it may grow", anchorAt(50, 400), 100, "roomier", [50, 292, 384]],
  [
    "at the anchor's right edge, near the window's",
    anchorAt(880, 100),
    300,
    "below",
    [780, 140, 452],
  ],
  ["off the window's edge", anchorAt(950, 100), 300, "below", [792, 140, 452]],
] as const)("%s", (_, anchor, height, prefer, [left, top, maxHeight]) => {
  expect(placeFloating(anchor, { width: 200, height }, window, prefer)).toEqual({
    left,
    top,
    maxHeight,
  });
});

test("it keeps its side while it grows", () => {
  const anchor = anchorAt(50, 468);
  const small = placeFloating(anchor, { width: 200, height: 80 }, window);
  // Without the last place, a height of 300 would go above, as only 84 remain below.
  const large = placeFloating(anchor, { width: 200, height: 300 }, window, "below", small);
  expect([small, large]).toEqual([small, { left: 50, top: 508, maxHeight: 84 }]);
});

test.each([
  ["grows downwards below its anchor", 140, 452],
  ["scrolls above its anchor", 20, 72],
] as const)("a steady one %s", (_, top, maxHeight) => {
  // Below, 600 - 8 - 140 = 452; above, the anchor's top is the end: 100 - 8 - 20 = 72.
  const last = { left: 50, top, maxHeight: 60 };
  expect(placeSteadily(last, anchorAt(50, 100), window)).toEqual({ ...last, maxHeight });
});
