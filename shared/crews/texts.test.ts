/*
 * Pins the character counts of the prompt texts, exactly for formats and crafts and within a range
 * for looks and camera moves. A count says nothing about wording, so a rewrite of equal length
 * still passes.
 */
import { expect, test } from "vitest";
import { FORMATS } from "../show/formats.ts";
import { STYLES } from "../show/looks.ts";
import { CAMERA_PRESETS, LOOK_PRESETS } from "../show/presets.ts";
import {
  AI_FESTIVAL_CRAFT,
  BEDTIME_CRAFT,
  COMEDY_CRAFT,
  SERIES_CRAFT,
  VERTICAL_CRAFT,
} from "./texts.ts";

const lengths = (texts: readonly string[]) => texts.map((text) => text.length);

test("the texts for the writer keep the room that its instructions give them", () => {
  // The counts follow the key order of FORMATS, so reordering its entries fails here even with
  // every text unchanged.
  expect(lengths(Object.values(FORMATS).map(({ structure }) => structure))).toEqual([
    820, 377, 217,
  ]);
  expect(lengths([VERTICAL_CRAFT.structure, VERTICAL_CRAFT.camera])).toEqual([777, 401]);
  expect(lengths(VERTICAL_CRAFT.rules)).toEqual([204, 259, 110]);
  expect(lengths([SERIES_CRAFT.structure, SERIES_CRAFT.camera])).toEqual([870, 506]);
  expect(lengths(SERIES_CRAFT.rules)).toEqual([105, 183, 278, 124, 206]);
  expect(lengths([COMEDY_CRAFT.structure, COMEDY_CRAFT.camera])).toEqual([161, 399]);
  expect(lengths(COMEDY_CRAFT.rules)).toEqual([206, 146, 130, 122, 70]);
  expect(lengths(AI_FESTIVAL_CRAFT.rules)).toEqual([225, 164]);
  expect(lengths(BEDTIME_CRAFT.rules)).toEqual([183, 144, 75]);
});

const looks = Object.values(STYLES);
// Each row holds a label, the texts and their least and greatest length, both inclusive. The first
// finishing look is left out by slice(1).
test.each([
  ["a look", looks.map(({ direction }) => direction), 113, 138],
  ["a look of the show's own", looks.flatMap(({ designed }) => designed ?? []), 157, 268],
  ["a camera move", CAMERA_PRESETS.map(({ direction }) => direction), 50, 110],
  ["a finishing look", LOOK_PRESETS.slice(1).map(({ direction }) => direction), 70, 115],
])(
  "%s is told to the picture models in one sentence that leaves room for the shot",
  (_, directions, least, most) => {
    for (const direction of directions) {
      expect(direction.length, direction).toBeGreaterThanOrEqual(least);
      expect(direction.length, direction).toBeLessThanOrEqual(most);
      // Exactly one full stop is allowed, at the very end, so a decimal such as "1.5" would fail
      // as well.
      expect(direction).toMatch(/^[^.]*\.$/u);
    }
  },
);
