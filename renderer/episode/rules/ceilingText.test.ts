import { expect, test } from "vitest";
import { ceilingOf } from "./ceilingText.ts";

test.each([
  ["$12,5", 12.5],
  [" 4.999 ", 5],
  ["", null],
  ["$", null],
  ["0", undefined],
  ["0.001", undefined],
  ["-3", undefined],
  ["abc", undefined],
])("“%s” as a ceiling is %s", (text, ceiling) => {
  expect(ceilingOf(text)).toBe(ceiling);
});
