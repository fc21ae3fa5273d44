import { expect, test } from "vitest";
import type { Shot, Take } from "../records.ts";
import { take } from "../takes/takes.fixture.ts";
import { cutClip, type Hearing, shotHearing } from "./sound.ts";

const clip = (members: Partial<Take>): Take =>
  take({
    id: "gen_clip",
    kind: "video",
    output: { path: "clip.mp4", mediaType: "video/mp4" },
    params: { audio: true },
    links: { role: "clip" },
    ...members,
  });
const read = (members: Partial<Take> = {}): Take =>
  take({ id: "gen_read", output: { path: "read.mp3", mediaType: "audio/mpeg" }, ...members });
const shot = (members: Partial<Shot> = {}) =>
  ({
    id: "shot_1",
    line: { text: "I know." },
    selectedTake: "gen_clip",
    read: "gen_read",
    ...members,
  }) as Shot;

const readOf = (path: string) => ({ references: [{ path, role: "audio" as const }] });
const revoice = read({ links: { role: "revoice" }, ...readOf("clip.mp4") });
const readFor = read({ links: { role: "read", characterId: "char_ines" } });
const quiet: Hearing = {
  inClip: false,
  read: undefined,
  driven: false,
  revoiced: false,
  clipSound: false,
};
const heard = { ...quiet, read: "read.mp3" };

test.each([
  ["a read over the clip's own sound", {}, [clip({}), read()], { ...heard, clipSound: true }],
  [
    "a line said in the clip",
    { lips: true },
    [clip({ links: { role: "lips" } }), read()],
    { ...quiet, inClip: true },
  ],
  ["a mouth that was not filmed to speak", { lips: true }, [clip({}), read()], heard],
  [
    "a shot filmed anew since its line left the screen",
    { lips: true, line: { text: "I know.", offScreen: true } },
    [clip({}), read()],
    { ...heard, clipSound: true },
  ],
  ["no old words under the read", {}, [clip({ links: { role: "lips" } }), read()], heard],
  ["a clip made to its read", {}, [clip(readOf("read.mp3")), read()], { ...heard, driven: true }],
  [
    "a new voice for the clip's words",
    { lips: true },
    [clip({ links: { role: "lips" } }), revoice],
    { ...heard, revoiced: true, clipSound: true },
  ],
  ["a read that failed", {}, [clip({}), read({ status: "failed" })], { ...quiet, clipSound: true }],
  [
    "a line as it was read for its speaker",
    { line: { text: "I know.", characterId: "char_gone" } },
    [clip({}), readFor],
    { ...heard, clipSound: true },
  ],
  ["no read of somebody's for nobody", {}, [clip({}), readFor], { ...quiet, clipSound: true }],
  ["no words", { line: { text: " " } }, [clip({}), read()], { ...quiet, clipSound: true }],
] satisfies [string, Partial<Shot>, Take[], Hearing][])(
  "hears %s",
  (_, members, takes, hearing) => {
    expect(shotHearing(shot(members), takes, "clip.mp4")).toEqual(hearing);
    expect(shotHearing(shot(members), takes, "clip.mp4", true).clipSound).toBe(false);
  },
);

test("the cut plays the chosen clip, else the attached one, once its length is known", () => {
  const attached = shot({ attached: { kind: "video", path: "own.mov" } });
  const lengths = { "clip.mp4": 5, "own.mov": 3 };
  expect(cutClip(attached, [clip({})], lengths)).toEqual({ path: "clip.mp4", sec: 5 });
  expect(cutClip(attached, [clip({ status: "failed" })], lengths)).toEqual({
    path: "own.mov",
    sec: 3,
  });
  expect(cutClip({ ...attached, still: true }, [clip({})], lengths)).toBeUndefined();
  expect(cutClip(shot(), [clip({})], {})).toBeUndefined();
});
