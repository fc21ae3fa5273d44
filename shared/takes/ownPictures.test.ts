import { expect, test } from "vitest";
import { fitsFrame, shapeOf } from "./ownPictures.ts";

test("a picture fits a frame of nearly its own shape, and is named when it does not", () => {
  expect(fitsFrame(1080, 1920, "vertical")).toBe(true);
  expect(fitsFrame(1000, 1600, "vertical")).toBe(false);
  expect(fitsFrame(0, 0, "film")).toBe(false);
  const sizes = [
    [1000, 1600],
    [1920, 1080],
    [2390, 1000],
    [1024, 1022],
  ] as const;
  expect(sizes.map(([width, height]) => shapeOf(width, height))).toEqual([
    "1:1.6",
    "16:9",
    "2.39:1",
    "1:1",
  ]);
});
