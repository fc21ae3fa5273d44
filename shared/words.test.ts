/*
 * Pins word counts: a lone dash counts, as do words that no blanks part.
 */
import { expect, test } from "vitest";
import { countWords } from "./words.ts";

test.each([
  ["", 0],
  [" A well-known\n\nidea — again ", 5],
  ["남자가 돌아온다.", 2],
  ["猫が魚を食べる。", 5],
  ["你好，学生。", 2],
  ["猫が well-known だ", 4],
])("%j has %i words", (text, count) => {
  expect(countWords(text)).toBe(count);
});
