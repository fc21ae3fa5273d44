/*
 * Runs feedbackText on one input per row and compares the cleaned text, or null where it is
 * refused.
 */
import { expect, test } from "vitest";
import { feedbackText } from "./text.ts";

// Length counts code points: 4000 film signs pass though they take 8000 UTF-16 units.
test.each<[string, unknown, string | null]>([
  ["line ends of every system", " one\r\ntwo\rthree\n", "one\ntwo\nthree"],
  ["what nothing shows", "pass\u00ADword \u202Etxt", "password txt"],
  ["joined signs", "👩\u200D🚀 ❤\uFE0F", "👩\u200D🚀 ❤\uFE0F"],
  ["a table", "a\tb", "a\tb"],
  ["nothing to be seen", " \u200B\u200D\n", null],
  ["a bell", "a\u0007b", null],
  ["half a character", "a\uD83D", null],
  ["a number", 7, null],
  ["as much as a note holds", "🎬".repeat(4000), "🎬".repeat(4000)],
  ["more", "a".repeat(4001), null],
])("%s", (_, value, text) => {
  expect(feedbackText(value)).toBe(text);
});
