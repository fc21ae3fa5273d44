/*
 * Checks the pure functions behind a list's selection: ranges that keep their anchor, keys that
 * stop at the ends, and names found by their typed beginning.
 */
import { expect, test } from "vitest";
import { chooseOne, chooseUpTo, NO_CHOICE, rowAfter, rowTyped, toggle, typeOn } from "./choice.ts";

test("a range grows and shrinks from where it began", () => {
  const down = chooseUpTo(chooseOne(3), 5);
  expect(down.chosen).toEqual([3, 4, 5]);
  expect(chooseUpTo(down, 2).chosen).toEqual([2, 3]);
  expect(chooseUpTo(toggle(down, 7), 6).chosen).toEqual([6, 7]);
  expect(chooseUpTo(NO_CHOICE, 1).chosen).toEqual([0, 1]);
});

// From -1, ArrowUp reaches -2 and is raised to 0. "constructor" stands for names that each plain
// object inherits and that must not pass for a key.
test.each([
  ["ArrowDown", -1, 3, 0],
  ["ArrowUp", -1, 3, 0],
  ["ArrowDown", 2, 3, 2],
  ["End", 0, 3, 2],
  ["ArrowDown", -1, 0, null],
  ["constructor", 0, 3, null],
])("%s from row %i of %i leads to %s", (key, at, count, row) => {
  expect(rowAfter(key, at, count)).toBe(row);
});

test("letters typed together name a row, and one letter alone goes through its rows", () => {
  const names = ["Épisode 1", "Ete", "Noir", "Nuit"];
  // The pause of 100 ms joins the letters to "nu"; the one of 3900 ms below starts anew with "e".
  const typed = typeOn(typeOn({ text: "", atMs: 0 }, "n", 5000), "u", 5100);
  expect(rowTyped(names, typed, 2)).toBe(3);
  expect(rowTyped(names, typeOn(typed, "e", 9000), -1)).toBe(0);
  expect(rowTyped(names, { text: "e", atMs: 0 }, 0)).toBe(1);
  expect(rowTyped(names, { text: "n", atMs: 0 }, 3)).toBe(2);
  expect(rowTyped(names, { text: "x", atMs: 0 }, 0)).toBeNull();
});
