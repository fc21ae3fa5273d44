import { expect, test } from "vitest";
import type { Sequence, Shot, Take } from "../records.ts";
import { take } from "../takes/takes.fixture.ts";
import { type LayoutInput, layoutEpisode } from "./layout.ts";

const shot = (members: Partial<Shot> = {}) =>
  ({ id: "shot_1", durationSec: 2, ...members }) as Shot;
const scene = (shots: Shot[], music?: string) =>
  ({ id: "seq_1", shots, ...(music !== undefined && { music }) }) as Sequence;

const clip = (members: Partial<Take> = {}) =>
  take({
    id: "clip",
    kind: "video",
    params: { audio: true },
    output: { path: "clip.mp4", mediaType: "video/mp4" },
    ...members,
  });
const read = (members: Partial<Take> = {}) =>
  take({
    id: "read",
    kind: "voice",
    output: { path: "read.mp3", mediaType: "audio/mpeg" },
    ...members,
  });
const silent = clip({ params: {} });
const driven = clip({ params: {}, references: [{ path: "read.mp3", role: "audio" }] });
const revoiced = read({
  links: { role: "revoice" },
  references: [{ path: "clip.mp4", role: "audio" }],
});

const LENGTHS = { "clip.mp4": 5, "read.mp3": 3 };
const layout = (scenes: Sequence[], takes: Take[], more: Partial<LayoutInput> = {}) =>
  layoutEpisode(scenes, { takes, lengths: LENGTHS, board: false, toPlan: false, ...more });

const line = { text: "I know." };
const spoken = shot({ line, read: "read" });
const filmed = shot({ line, read: "read", selectedTake: "clip" });
const synced = shot({ ...filmed, lips: true });

test.each<[string, Shot, Take[], Partial<LayoutInput>, [number, number?, number?, number?]]>([
  ["stays on after a line that is longer than its plan", spoken, [read()], {}, [3.3, 0, 0, 3]],
  [
    "waits for a line that starts late",
    shot({ ...spoken, edit: { lineDelaySec: 0.5 } }),
    [read()],
    {},
    [3.8, 0.5, 0, 3],
  ],
  [
    "leaves a line to the next shot",
    shot({ ...spoken, edit: { lineUnderNext: true } }),
    [read()],
    {},
    // The only shot: its picture stays for as long as the line is heard.
    [3, 0, 0, 3],
  ],
  [
    "does so on the cut alone",
    shot({ ...spoken, edit: { lineUnderNext: true, holdFrames: 24 } }),
    [read()],
    { board: true },
    [3.3, 0, 0, 3],
  ],
  [
    "trimmed to its plan keeps what its line needs",
    filmed,
    [silent, read()],
    { toPlan: true },
    // Up to the whole frame.
    [Math.ceil(3.3 * 24) / 24, 0, 0, 3],
  ],
  [
    "trims the read that its clip moves to, and stays on after it",
    shot({ ...synced, edit: { inSec: 1, outSec: 2, lineDelaySec: 9 } }),
    [driven, read()],
    {},
    [2.3, 0, 1, 2],
  ],
  [
    "trims a new voice as its clip, and does not stay on",
    shot({ ...synced, edit: { inSec: 1, outSec: 2, lineDelaySec: 9 } }),
    [clip(), revoiced],
    {},
    // The clip's own sound rings on.
    [1.35, 0, 1, 1],
  ],
  [
    "hears its line from the clip, which then has one speed",
    shot({ ...synced, edit: { inSec: 1, speed: { rate: 2 }, lineDelaySec: 9 } }),
    [clip(), read()],
    {},
    [4, 0, 1, 4],
  ],
  [
    "plays a stretch faster, then holds its last frame",
    shot({ selectedTake: "clip", edit: { speed: { rate: 2, toSec: 2 }, holdFrames: 12 } }),
    [clip()],
    {},
    [4.5],
  ],
  ["shows its picture while its clip has no length", filmed, [clip()], { lengths: {} }, [2]],
])("a shot %s", (_, one, takes, more, [lengthSec, atSec, inSec, durationSec]) => {
  const { shots, endSec } = layout([scene([one])], takes, more);
  const [placed] = shots;
  expect(placed?.lengthSec).toBeCloseTo(lengthSec, 9);
  expect(endSec).toBeCloseTo(lengthSec, 9);
  if (durationSec === undefined) return expect(placed?.line).toBeUndefined();
  expect(placed?.line?.atSec).toBeCloseTo(atSec ?? 0, 9);
  expect(placed?.line?.inSec).toBeCloseTo(inSec ?? 0, 9);
  expect(placed?.line?.durationSec).toBeCloseTo(durationSec, 9);
});

test("a shot that takes no time keeps its number, and neither picture nor caption", () => {
  const { shots } = layout([scene([shot(), shot({ durationSec: 0, line }), shot()])], []);
  expect(shots.map(({ n, startSec, lengthSec }) => [n, startSec, lengthSec])).toEqual([
    [1, 0, 2],
    [2, 2, 0],
    [3, 2, 2],
  ]);
  expect(shots[1]?.caption).toBeUndefined();
});

test("a scene whose file lost its shots takes no time", () => {
  const lost: Sequence = JSON.parse('{"id":"seq_2"}');
  expect(layout([scene([shot()]), lost, scene([shot()])], []).endSec).toBe(4);
});

test("a clip's own sound leads into its shot and rings on, unless it is muted", () => {
  const trimmed = shot({ selectedTake: "clip", edit: { inSec: 1, outSec: 4.9 } });
  const { shots, endSec } = layout([scene([shot(), trimmed])], [clip()]);
  const sound = shots[1]?.ownSound;
  expect(sound?.atSec).toBeCloseTo(1.65, 9);
  expect(sound?.inSec).toBeCloseTo(0.65, 9);
  expect(sound?.durationSec).toBeCloseTo(4.35, 9);
  expect(endSec).toBeCloseTo(6, 9);
  expect(shots[1]?.clip?.holdSec).toBeCloseTo(0.1, 9);

  const muted = shot({ ...trimmed, edit: { ...trimmed.edit, ownSound: 0 } });
  expect(layout([scene([shot(), muted])], [clip()]).endSec).toBeCloseTo(5.9, 9);
});

test("a cue enters after a line that is heard, also under the next shot", () => {
  const under = shot({ ...spoken, edit: { lineUnderNext: true } });
  const scenes = [scene([under, shot({ durationSec: 9 })], "music enters after “I know”")];
  expect(layout(scenes, [read()]).music).toEqual([[3.5, 11]]);
});
