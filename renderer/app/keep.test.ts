import { expect, test } from "vitest";
import { copy, freeze } from "../../shared/values.ts";
import { keep } from "./keep.ts";

const shot = (id: string, words = "") => ({ id, line: { words }, takes: ["gen_1"] });
const folder = (...shots: ReturnType<typeof shot>[]) => ({
  rev: 1,
  file: { show: { plan: [{ n: 1 }, { n: 2 }] } },
  productions: [{ id: "prod_1", scenes: [{ title: "", shots }] }],
});
const shotsOf = (view: ReturnType<typeof folder>) => view.productions[0]?.scenes[0]?.shots ?? [];

test("what reads the same is the same object, whatever changed around it", () => {
  const before = freeze(folder(shot("a"), shot("b"), shot("c")));
  const next = freeze({ ...folder(shot("new"), shot("a"), shot("b", "Why?"), shot("c")), rev: 2 });

  const kept = keep(before, next);
  expect(kept).toEqual(next);
  expect(kept.file).toBe(before.file);
  const [a, b, c] = shotsOf(before);
  expect(shotsOf(kept).map((one) => [a, b, c].indexOf(one))).toEqual([-1, 0, -1, 2]);
  expect(shotsOf(kept)[2]?.takes).toBe(b?.takes);
  expect(keep(before, copy(before))).toBe(before);
});

test("a record that comes in again, as main's did, goes on as the object that it became", () => {
  const records = [freeze(shot("a", "Why?")), freeze(shot("b"))];
  const first = keep([shot("a"), shot("b")], records);
  const second = keep(first, [...records, shot("c")]);
  expect([second[0] === first[0], second[1] === first[1]]).toEqual([true, true]);
});

test.each([
  ["a member that went", { a: 1, b: 2 }, { a: 1 }],
  ["a member that came without a value", { a: 1 }, { a: 1, b: undefined }],
  ["a member that objects have by themselves", {}, { constructor: { a: 1 } }],
  ["a shorter list", [1, 2], [1]],
  ["a list in another order", [{ id: 1 }, { id: 2 }], [{ id: 2 }, { id: 1 }]],
  ["a record in a list's place", [], {}],
  ["nothing", { a: 1 }, null],
])("%s is a change", (_, before, next) => {
  expect(keep(before, next)).toStrictEqual(next);
});
