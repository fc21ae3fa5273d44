import { expect, test } from "vitest";
import { decode, encode } from "./wire.ts";

const roundTrip = (value: unknown) => decode(encode(value));

test("keeps members and arguments without a value apart from absent ones, at any depth", () => {
  const args = [undefined, { line: undefined, shots: [{ note: undefined }, undefined, null] }];
  expect(roundTrip(args)).toStrictEqual(args);
  expect(roundTrip([])).toStrictEqual([]);
});

test.each([
  ["whole numbers past 32 bits", [Date.UTC(2027, 0), 2 ** 53 - 1, -(2 ** 40)]],
  ["amounts and odd numbers", [0.1, 1e-7, Number.NaN, Number.POSITIVE_INFINITY]],
  ["words of every script", ["é\u202f!", "😀", "\u0000", "x".repeat(100_000)]],
  ["names that objects know already", { constructor: 1, toString: "x", 7: "seven" }],
])("brings back %s", (_, value) => {
  expect(roundTrip(value)).toStrictEqual(value);
});

test("a member named __proto__ changes no object's prototype", () => {
  const value = roundTrip(JSON.parse('{"__proto__": {"admin": true}}'));
  expect(value).not.toHaveProperty("admin");
});

test("refuses what has no meaning on the other side", () => {
  expect(() => encode({ run: () => 1 })).toThrow();
});
