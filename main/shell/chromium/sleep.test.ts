/*
 * Drives the sleep watcher with a clock and a timer worked by hand, so that hours pass at once.
 */
import { expect, test } from "vitest";
import { watchSleep } from "./sleep.ts";

test("a sleep is told once, when the machine runs again", () => {
  let time = 1_000_000;
  let look = () => {};
  let woken = 0;
  watchSleep(() => woken++, {
    now: () => time,
    every: (_ms, run) => {
      look = run;
    },
  });
  const lookAfter = (ms: number) => {
    time += ms;
    look();
    return woken;
  };
  expect(lookAfter(5000)).toBe(0);
  // A busy desk looks late, which is no sleep.
  expect(lookAfter(9000)).toBe(0);
  // 32,400,000 ms is over the limit of 15,000; the 9000 before was not.
  expect(lookAfter(9 * 3_600_000)).toBe(1);
  expect(lookAfter(5000)).toBe(1);
});
