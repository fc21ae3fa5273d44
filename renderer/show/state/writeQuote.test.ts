/*
 * Checks that three quick asks lead to two runs, one at once and one for all that came meanwhile,
 * and that a later ask runs again.
 */
import { expect, test } from "vitest";
import { oneAtATime } from "./writeQuote.ts";

test("what is asked for faster than it is answered ends with the newest answer", async () => {
  const ends: (() => void)[] = [];
  const ask = oneAtATime(() => new Promise((end) => ends.push(end)));
  const turn = () => new Promise(setImmediate);
  for (const _ of [1, 2, 3]) ask();
  expect(ends).toHaveLength(1);
  ends[0]?.();
  await turn();
  expect(ends).toHaveLength(2);
  ends[1]?.();
  await turn();
  expect(ends).toHaveLength(2);
  ask();
  expect(ends).toHaveLength(3);
});
