/*
 * Checks the timeline document written from a render spec by reading attributes back out of its
 * text. Most tests place a few pictures and sounds at 24 frames a second, so times appear as
 * frames over 24. They cover rounding to frames, clips with changed speed, looping music, levels
 * in decibels and the escaping of names.
 */
import { expect, test } from "vitest";
import type {
  ClipPart,
  ClipSound,
  GapPart,
  MusicSound,
  PicturePart,
  RenderSpec,
  SoundEntry,
} from "../../../shared/renderSpec.ts";
import { fcpxml } from "./fcpxml.ts";

const timelineOf = (picture: PicturePart[], sound: SoundEntry[] = [], title = "The Bell") => {
  const spec: RenderSpec = {
    version: 1,
    out: "/cut.mp4",
    width: 1280,
    height: 720,
    fps: 24,
    picture,
    sound,
    loudness: -14,
    evenLines: 0.5,
    evenClips: 0.5,
  };
  return fcpxml(spec, title);
};

/** The attributes of every element of a tag, as they are written. */
const written = (document: string, tag: string) =>
  [...document.matchAll(new RegExp(`<${tag} ([^>]*?)/?>`, "g"))].map(
    ([, attributes]) => attributes,
  );

const gap = (durationSec: number): GapPart => ({ kind: "gap", durationSec, label: "1" });
/**
 * Plays seconds 1 to 3 of the file, which is why its start below is 24/24s.
 */
const clip: ClipPart = { kind: "clip", path: "/a.mp4", inSec: 1, durationSec: 2, holdSec: 0 };
const effects: ClipSound = {
  path: "/a.mp4",
  atSec: 0,
  inSec: 0,
  durationSec: 2,
  gain: 1,
  fadeInSec: 0.04,
  fadeOutSec: 0.04,
  clip: true,
};
const music: MusicSound = {
  path: "/m.wav",
  atSec: 0,
  inSec: 0,
  durationSec: 30,
  gain: 0.25,
  loop: true,
  fadeInSec: 1,
  fadeOutSec: 2,
  sourceDurationSec: 40,
};

test("pictures sit back to back on whole frames, without drifting from the sound", () => {
  // The gaps end at 24.48, 48.96 and 73.44 frames, written as 25, 49 and 74. Rounding each gap by
  // itself would give 75 in the end and drift from the sound.
  expect(written(timelineOf([gap(1.02), gap(1.02), gap(1.02)]), "gap")).toEqual([
    'name="1" offset="0s" start="0s" duration="25/24s"',
    'name="1" offset="25/24s" start="0s" duration="24/24s"',
    'name="1" offset="49/24s" start="0s" duration="25/24s"',
  ]);
});

test("a clip is silent on the spine, and mapped only where it is held or sped up", () => {
  const plain = timelineOf([clip]);
  expect(plain).not.toContain("timeMap");
  // The clip's own sound is turned down on the spine, as sounds are given in a list of their own.
  expect(written(plain, "adjust-volume")).toEqual(['amount="-96dB"']);

  // One second of the file at double speed takes half a second, the next second plays as it is,
  // and the last frame is held for another half: two seconds, or 48 frames.
  const fast = { fromSec: 1, toSec: 2, rate: 2 };
  const mapped = timelineOf([{ ...clip, holdSec: 0.5, fast }]);
  expect(written(mapped, "asset-clip")).toEqual([
    'ref="r2" offset="0s" start="24/24s" duration="48/24s" srcEnable="video"',
  ]);
  // Time runs along the clip and value along the file. By 1.5 s the file has reached 2 s. The hold
  // stays on 7100/2400, one frame before the file's 3 s, because the frame at the very end would
  // lie past the part in use.
  expect(written(mapped, "timept")).toEqual([
    'time="2400/2400s" value="2400/2400s" interp="linear"',
    'time="3600/2400s" value="4800/2400s" interp="linear"',
    'time="5900/2400s" value="7100/2400s" interp="linear"',
    'time="7200/2400s" value="7100/2400s" interp="linear"',
  ]);
});

test("music that loops is written anew for each time, in the picture where it begins", () => {
  // Twelve seconds of music under thirty seconds of picture need three turns, at 0, 12 and 24 s.
  // The third begins 11 s into the second gap, hence 264 frames, and is cut to the 6 s that
  // remain.
  const document = timelineOf([gap(13), gap(17)], [{ ...music, sourceDurationSec: 12 }]);
  const lane = 'ref="r2" lane="-2" role="music"';
  expect(written(document, "audio")).toEqual([
    `${lane} offset="0s" start="0s" duration="288/24s"`,
    `${lane} offset="288/24s" start="0s" duration="288/24s"`,
    `${lane} offset="264/24s" start="0s" duration="144/24s"`,
  ]);
});

/**
 * Levels are rounded to two decimals, so the tests do not hang on the last digits of a logarithm.
 */
const keyframes = (sound: SoundEntry) =>
  [...timelineOf([gap(30)], [sound]).matchAll(/<keyframe time="(.+?)" value="(.+?)dB"/g)].map(
    ([, time, db]) => [time, Math.round(Number(db) * 100) / 100],
  );

test("a level is written wherever its curve turns", () => {
  // A gain of 0.25 is about -12.04 dB. The fade-in ends after 1 s, at frame 24, and the fade-out
  // starts 2 s before the end, at frame 672.
  expect(keyframes(music)).toEqual([
    ["0s", -96],
    ["24/24s", -12.04],
    ["672/24s", -12.04],
    ["720/24s", -96],
  ]);
  const giveWay = { db: 8, attackSec: 0.25, releaseSec: 0.5, spans: [[10, 12]] as [[10, 12]] };
  // The slice drops the two points of each fade. The dip of 8 dB starts 0.25 s before the span, at
  // frame 234, and has recovered 0.5 s after it, at frame 300.
  expect(keyframes({ ...music, giveWay }).slice(2, -2)).toEqual([
    ["234/24s", -12.04],
    ["240/24s", -20.04],
    ["288/24s", -20.04],
    ["300/24s", -12.04],
  ]);
});

test("a fade shorter than a frame never takes the whole sound with it", () => {
  // Both ends of each fade fall on one frame.
  const [inSec, endSec] = [0.51 / 24, 48.49 / 24];
  // The fade-in runs from frame 0.51 to 1.47 and the fade-out from 47.53 to 48.49, so they round
  // to 1 and 48. Each frame must keep the full level; a silent point there would mute the sound
  // between them.
  expect(keyframes({ ...effects, inSec, durationSec: endSec - inSec })).toEqual([
    ["1/24s", 0],
    ["48/24s", 0],
  ]);
});

test("what is not heard is not written, and nothing sounds without a picture", () => {
  // The search for "<a" also rules out an asset, so a muted sound leaves no unused file behind.
  expect(timelineOf([gap(2)], [{ ...effects, muted: true }])).not.toContain("<a");
  // Sounds are written inside the picture they start in, so without one there is no place for
  // them.
  const empty = timelineOf([], [effects]);
  expect(empty).not.toContain("<audio");
  expect(written(empty, "sequence")).toEqual([
    'format="r1" duration="0s" tcStart="0s" tcFormat="NDF"',
  ]);
});

test("titles and file names stay inside their attributes", () => {
  // The path is first encoded as a URL, which handles spaces, quotes and é, and its ampersand is
  // then escaped for the markup.
  const path = `/show & "tell"/é.png`;
  const still = { kind: "still", path, durationSec: 1, motion: "none" } as const;
  // The title ends in a control character that XML 1.0 does not allow, and it must be gone from
  // the name.
  const document = timelineOf([still], [], `Salt & <Pepper>\u0007`);
  expect(written(document, "project")).toEqual(['name="Salt &amp; &lt;Pepper&gt;"']);
  expect(written(document, "media-rep")).toEqual([
    'kind="original-media" src="file:///show%20&amp;%20%22tell%22/%C3%A9.png"',
  ]);
});
