/*
 * Checks the arithmetic between seconds, frame numbers and timecodes, mostly at the edges: around
 * a minute with left-out numbers, just before a frame's start, and at lengths of nothing.
 */
import { expect, test } from "vitest";
import { frameAt, frameTimecode, isDropFrame, lastFrameIndex, timecodeAt } from "./frames.ts";

const rate = (num: number, den = 1) => ({ num, den });

// At 30000/1001 a minute leaves out 2 numbers: frame 1800 counts as 1802, thus ";02" after ";29".
// The tenth minute leaves out none: frame 17982 gets 9 times 2 added and makes 18000, exactly ten
// minutes.
test.each([
  [rate(30000, 1001), 1799, "00:00:59;29"],
  [rate(30000, 1001), 1800, "00:01:00;02"],
  [rate(30000, 1001), 17981, "00:09:59;29"],
  [rate(30000, 1001), 17982, "00:10:00;00"],
  [rate(60000, 1001), 3600, "00:01:00;04"],
  [rate(24000, 1001), 100, "00:00:04:04"],
  [rate(25), 90000, "01:00:00:00"],
  [rate(25), 90000 * 100, "100:00:00:00"],
  [rate(24), -3, "00:00:00:00"],
])("at %o frame %i reads %s", (at, frame, timecode) => {
  expect(frameTimecode(frame, at)).toBe(timecode);
});

test("a time a hair before a frame's start is in that frame", () => {
  expect([frameAt(0.9999999, rate(24)), frameAt(1.9999, rate(25)), frameAt(-1, rate(24))]).toEqual([
    24, 50, 0,
  ]);
  expect(timecodeAt(1.9999, rate(25))).toBe("00:00:02:00");
});

test("the last frame of a length, and none of a length that nobody knows", () => {
  const lengths: [number, ReturnType<typeof rate>][] = [
    [1, rate(24)],
    [10, rate(25)],
    [10.0004, rate(25)],
    [0, rate(24)],
    [Number.NaN, rate(24)],
  ];
  // 10 seconds at 25 end with frame 249. The extra 0.0004 is 0.01 of a frame, more than the 0.001
  // allowed for, so it counts as one more.
  expect(lengths.map((length) => lastFrameIndex(...length))).toEqual([23, 249, 250, 0, 0]);
});

test("only the rates of broadcasting leave numbers out", () => {
  const rates = [rate(30000, 1001), rate(60000, 1001), rate(24000, 1001), rate(30)];
  expect(rates.map(isDropFrame)).toEqual([true, true, false, false]);
});
