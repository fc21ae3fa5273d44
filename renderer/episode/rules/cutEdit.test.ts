import { expect, test } from "vitest";
import { clipRange, FPS, fastStretch } from "../../../shared/cut/timing.ts";
import type { Shot, ShotEdit } from "../../../shared/records.ts";
import { shot } from "../../takes/takes.fixture.ts";
import * as set from "./cutEdit.ts";

/** Planned for 4 s: of 6 s it plays frames 9 to 105. */
function trimmed(edit: ShotEdit, sec = 6) {
  const one = shot("shot_1", { edit });
  const range = clipRange(one, sec, { toPlan: true, driven: false });
  const fast = fastStretch(one, range) ?? { fromSec: 0, toSec: 0, rate: 1 };
  return { one, clip: { sec, range, fast } };
}
type Clip = ReturnType<typeof trimmed>["clip"];

test.each<[string, ShotEdit, (one: Shot, clip: Clip) => { edit: ShotEdit }, ShotEdit]>([
  ["an in point on its frame", {}, (s, c) => set.setTrimIn(s, 1.26, c), { inSec: 30 / FPS }],
  ["no in point after the clip", {}, (s, c) => set.setTrimIn(s, 9, c), { inSec: 104 / FPS }],
  ["no default in point", { inSec: 1 }, (s, c) => set.setTrimIn(s, 0.375, c), {}],
  ["an out point after the in point", {}, (s, c) => set.setTrimOut(s, 0, c), { outSec: 10 / FPS }],
  ["an out point at the clip's end", {}, (s, c) => set.setTrimOut(s, 9, c), { outSec: 6 }],
  ["no default out point", { outSec: 1 }, (s, c) => set.setTrimOut(s, 4.37, c), {}],
  [
    "a speed with its stretch",
    { speed: { rate: 2, fromSec: 1 } },
    (s, c) => set.setSpeed(s, 3, c),
    { speed: { rate: 3, fromSec: 1 } },
  ],
  [
    "a speed without a stretch that was cut off",
    { speed: { rate: 2, fromSec: 5 } },
    (s, c) => set.setSpeed(s, 3, c),
    { speed: { rate: 3 } },
  ],
  ["no usual speed", { speed: { rate: 2, toSec: 1 } }, (s, c) => set.setSpeed(s, 1, c), {}],
  [
    "a stretch of a frame at least",
    { speed: { rate: 2, toSec: 2 } },
    (s, c) => set.setFastFrom(s, 3, c),
    { speed: { rate: 2, toSec: 2, fromSec: 47 / FPS } },
  ],
  [
    "a stretch up to the out point as one without an end",
    { speed: { rate: 2, fromSec: 1, toSec: 2 } },
    (s, c) => set.setFastTo(s, 9, c),
    { speed: { rate: 2, fromSec: 1 } },
  ],
  ["no stretch of a speed that is gone", {}, (s, c) => set.setFastTo(s, 1, c), {}],
  ["sound in its steps", {}, (s) => set.setOwnSound(s, 0.33), { ownSound: 0.35 }],
  ["silence", {}, (s) => set.setOwnSound(s, -1), { ownSound: 0 }],
  ["no full sound", { ownSound: 0.5 }, (s) => set.setOwnSound(s, 1.2), {}],
  ["whole frames", {}, (s) => set.setHoldFrames(s, 2.6), { holdFrames: 3 }],
  ["no hold below none", { holdFrames: 2 }, (s) => set.setHoldFrames(s, -1), {}],
  ["a delay on its frame", {}, (s) => set.setLineDelay(s, 0.51), { lineDelaySec: 0.5 }],
  [
    "what another control set",
    { flip: true, lineDelaySec: 1 },
    (s) => set.setLineUnderNext(s, true),
    { flip: true, lineDelaySec: 1, lineUnderNext: true },
  ],
])("the record keeps %s", (_, edit, change, stored) => {
  const { one, clip } = trimmed(edit);
  expect(change(one, clip).edit).toEqual(stored);
});

test("an out point that ends between two frames is left and found again by steps", () => {
  const sec = 3.01;
  const at = (edit: ShotEdit) => trimmed(edit, sec);
  const untouched = at({});
  const out = untouched.clip.range.outSec;
  expect(out).toBe(sec);
  const back = set.setTrimOut(untouched.one, set.stepFrames(out, -1), untouched.clip);
  expect(back.edit).toEqual({ outSec: 71 / FPS });
  const { one, clip } = at(back.edit);
  const once = set.setTrimOut(one, set.stepFrames(clip.range.outSec, 2), clip);
  expect(once.edit).toEqual({});
});
