import { expect, test } from "vitest";
import { watchSleep } from "./sleep.ts";

test("a sleep is told once, when the machine runs again", () => {
  const clock = { wall: 1_000_000, running: 0 };
  let look = () => {};
  let woken = 0;
  watchSleep(() => woken++, {
    wall: () => clock.wall,
    running: () => clock.running,
    every: (_ms, run) => {
      look = run;
    },
  });
  const pass = (ms: { awake: number; asleep: number }) => {
    clock.wall += ms.awake + ms.asleep;
    clock.running += ms.awake;
    look();
  };

  // A busy process looks late, which is no sleep.
  pass({ awake: 60_000, asleep: 0 });
  expect(woken).toBe(0);
  pass({ awake: 2000, asleep: 9 * 3_600_000 });
  pass({ awake: 5000, asleep: 0 });
  expect(woken).toBe(1);
});
