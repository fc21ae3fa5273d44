/*
 * Checks which index a key leads to, with wrapping at both ends. Letters are looked for from the
 * item after the present one: "S" from 1 passes 2, then finds "Save" at 0.
 */
import { expect, test } from "vitest";
import { menuKeyTarget } from "./menuKeyTarget.ts";

const items = ["Save", " share ", "Open"];

test.each([
  [0, "ArrowDown", 1],
  [2, "ArrowDown", 0],
  [-1, "ArrowDown", 0],
  [0, "ArrowUp", 2],
  [-1, "ArrowUp", 2],
  [1, "Home", 0],
  [1, "End", 2],
  [0, "s", 1],
  [1, "S", 0],
  // The only one that begins so.
  [2, "o", 2],
  [0, "x", undefined],
  [0, " ", undefined],
  [0, "Enter", undefined],
])("from %i, %s moves to %s", (index, key, target) => {
  expect(menuKeyTarget(items, index, key)).toBe(target);
});

test("nowhere in an empty menu", () => {
  expect(menuKeyTarget([], -1, "ArrowDown")).toBeUndefined();
});
