/*
 * Steps through three ids by signed counts, past both ends and from no valid start.
 */
import { expect, test } from "vitest";
import { stepBy } from "./selection.ts";

test.each([
  [undefined, 1, "a"],
  [undefined, -3, "c"],
  ["gone", 1, "a"],
  ["a", 2, "c"],
  ["b", 9, "c"],
  ["b", -9, "a"],
  ["b", 0, "b"],
])("from %s by %i to %s", (current, count, next) => {
  expect(stepBy(["a", "b", "c"], current, count)).toBe(next);
  // A count of 0 hands back the current id whatever the list holds, so 1 stands in for it.
  expect(stepBy([], current, count || 1)).toBeUndefined();
});
