import { expect, test } from "vitest";
import { ceilRate, round, roundUp, shownHeld, shownUsd, upToCents } from "./money.ts";
import { readablePrice } from "./price.ts";

test.each([
  [upToCents, 1.1652, 1.17],
  [upToCents, 0.1 + 0.2, 0.3],
  [upToCents, -1, 0],
  [round, 1.16523, 1.1652],
  [roundUp, (0.3 * 7) / 60, 0.0351],
  [shownUsd, 0.004, 0.004],
  [shownUsd, 0.0412, 0.05],
  [shownUsd, 0, 0],
  [shownHeld, 0.004, 0.01],
  [shownHeld, Number.POSITIVE_INFINITY, 0],
  [ceilRate, 0.000003, 0.000003],
  [ceilRate, 0.0000010000001, 0.000001000001],
])("%o of %d is %d", (rounding, usd, expected) => {
  expect(rounding(usd)).toBe(expected);
});

test("a price reads from a number or its decimal text, and never from anything else", () => {
  expect(["0.0000107", " 1 ", 0].map(readablePrice)).toEqual([0.0000107, 1, 0]);
  for (const value of [
    -1,
    "-1",
    "",
    "  ",
    "free",
    Number.POSITIVE_INFINITY,
    null,
    undefined,
    [1],
    true,
  ]) {
    expect(readablePrice(value)).toBeUndefined();
  }
});
