import { expect, test } from "vitest";
import { ceilingOf } from "./ceilingText.ts";

test.each([
  ["$12,5", 12.5],
  [" 12.50 ", 12.5],
  [".5", 0.5],
  ["1000", 1000],
  ["1,000", 1000],
  ["$1,234,567.80", 1_234_567.8],
  ["1 000", 1000],
  ["＄１，２００．５０", 1200.5],
  ["1\u202f000,50\u00a0$", 1000.5],
  ["", null],
  ["$", null],
  ["0", undefined],
  ["0,500", undefined],
  ["1.000", undefined],
  ["1.000,50", undefined],
  ["1,000,5", undefined],
  ["1,00,000", undefined],
  ["10 00", undefined],
  ["1e3", undefined],
  ["-3", undefined],
  [".", undefined],
  ["abc", undefined],
])("“%s” as a ceiling is %s", (text, ceiling) => {
  expect(ceilingOf(text)).toBe(ceiling);
});
