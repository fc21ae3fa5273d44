/*
 * Checks the geometry of the corners with plain numbers and no page: first the box that a stack
 * takes in a corner, then the corner chosen as areas are put in its way.
 */
import { expect, test } from "vitest";
import { type Box, chooseToastCorner, toastBox } from "./corners.ts";

const window = { width: 1180, height: 720 };
const wide = { width: 420, height: 60 };
const narrow = { width: 300, height: 90 };
const margins = { left: 20, top: 80, gap: 20, bottom: 120 };

test("a stack lies clear of the header and of the reel", () => {
  // The bottom is 720 − 120 − 20 = 580, and the top lies 60 above it.
  expect(toastBox("bottom-left", wide, window, margins)).toEqual({
    left: 20,
    top: 520,
    right: 440,
    bottom: 580,
  });
  // The right edge is 1180 − 20 = 1160 at either width, so a wide stack begins at 740.
  expect(toastBox("top-right", wide, window, margins)).toEqual({
    left: 740,
    top: 80,
    right: 1160,
    bottom: 140,
  });
});

const area = (left: number, top: number, right: number, bottom: number): Box => ({
  left,
  top,
  right,
  bottom,
});
const foot = area(0, 500, 1180, 720);
const all = area(0, 0, 1180, 720);

// On the right a wide stack begins at 740 and a narrow one at 860, so an area that ends at 800
// rules out only the wide one.
test.each([
  ["bottom-right", false, [], []],
  // It ends where the toast begins.
  ["bottom-right", false, [area(0, 0, 740, 720)], []],
  ["top-right", false, [foot], []],
  ["top-left", false, [foot, area(1000, 60, 1160, 100)], []],
  // Nothing but the narrow size fits between the two.
  ["bottom-right", true, [area(0, 0, 800, 720), area(800, 0, 1180, 100)], []],
  ["bottom-right", true, [all], []],
  // A press that spends is left free too, unless only a decision's corner would be.
  ["bottom-left", false, [area(900, 60, 1160, 110)], [area(860, 540, 1030, 570)]],
  ["top-right", false, [foot], [all]],
] as const)("%s (narrow: %s) is the first free corner", (corner, isNarrow, decisions, paid) => {
  expect(chooseToastCorner({ wide, narrow }, window, { decisions, paid }, margins)).toEqual({
    corner,
    narrow: isNarrow,
  });
});
