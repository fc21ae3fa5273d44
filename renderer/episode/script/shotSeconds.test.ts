import { expect, test } from "vitest";
import { parseShotSeconds } from "./shotSeconds.ts";

test.each([
  ["2,5", 2.5],
  [" 2.5 ", 2.5],
  ["１２．５", 12.5],
  ["2.3", 2.5],
  ["2.2", 2],
  ["2.25", 2.5],
  ["0", 0.5],
  ["-4", 0.5],
  ["45", 30],
  ["", null],
  [" ", null],
  ["abc", null],
  ["1,2,3", null],
  ["Infinity", null],
])("“%s” is read as %s seconds", (text, seconds) => {
  expect(parseShotSeconds(text)).toBe(seconds);
});
