import { expect, test } from "vitest";
import type { Shot } from "../records.ts";
import { clipRange, fastStretch, playedSec } from "./timing.ts";

const planned = (durationSec: number, members: Partial<Shot> = {}) =>
  ({ id: "shot_1", durationSec, ...members }) as Shot;
const line = { characterId: "char_ines", text: "Twelve." };
const plan = { toPlan: true, driven: false };

test.each([
  ["the head and the tail of a long clip go", planned(3), 5, plan, [0.375, 3.375]],
  ["half of what is spare goes from the head", planned(3), 3.5, plan, [0.25, 3.25]],
  [
    "a line that needs the whole clip keeps it",
    planned(3),
    3.3,
    { ...plan, lineSec: 3.3 },
    [0, 3.3],
  ],
  ["a crew that does not trim keeps it", planned(3), 5, { ...plan, toPlan: false }, [0, 5]],
  ["a mouth that moves to its line keeps it", planned(3, { lips: true, line }), 5, plan, [0, 5]],
  [
    "a line in sync that left the screen doesn't",
    planned(3, { lips: true, line: { ...line, offScreen: true } }),
    5,
    plan,
    [0.375, 3.375],
  ],
  ["a read that drives the clip keeps it", planned(3), 5, { ...plan, driven: true }, [0, 5]],
  ["a shot that lost its length keeps it", { id: "shot_1" } as Shot, 5, plan, [0, 5]],
  [
    "an in point stays within the clip",
    planned(3, { edit: { inSec: 9 } }),
    5,
    plan,
    [5 - 1 / 24, 5],
  ],
  ["a late in point plays to the clip's end", planned(3, { edit: { inSec: 4 } }), 5, plan, [4, 5]],
  [
    "an out point never comes before the in point",
    planned(3, { edit: { inSec: 2, outSec: 1 } }),
    5,
    plan,
    [2, 2],
  ],
] as const)("%s", (_, shot, clipSec, options, [inSec, outSec]) => {
  const range = clipRange(shot, clipSec, options);
  expect(range.inSec).toBeCloseTo(inSec, 9);
  expect(range.outSec).toBeCloseTo(outSec, 9);
});

test("a stretch plays faster when it lasts a frame and no mouth moves in it", () => {
  const range = { inSec: 1, outSec: 3 };
  const fast = (fromSec: number, toSec: number, sync = false) =>
    fastStretch(planned(2, { edit: { speed: { rate: 2, fromSec, toSec } } }), range, { sync });
  expect(playedSec(range, fast(1.5, 2.5))).toBe(1.5);
  expect(fast(0, 9)).toEqual({ fromSec: 1, toSec: 3, rate: 2 });
  expect(fast(1.5, 1.5 + 1 / 24)).toBeDefined();
  expect(fast(1.5, 1.53)).toBeUndefined();
  expect(fast(1.5, 2.5, true)).toBeUndefined();
  const odd = { rate: 1.25 } as unknown as { rate: 2 };
  expect(fastStretch(planned(2, { edit: { speed: odd } }), range)).toBeUndefined();
});
