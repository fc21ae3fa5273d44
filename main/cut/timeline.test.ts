/*
 * Builds one rich episode and some small ones, and checks the render document made from them. The
 * rich one goes through renderSpec as a cut and as a board, so the same shots show what each form
 * keeps. The order of members counts as much as their values, because one test compares lists of
 * key names. Sound entries follow the shots, and music comes last, which lets the tests read
 * levels by position.
 */
import { basename } from "node:path";
import { expect, test } from "vitest";
import { episode, made, scene } from "./episode.fixture.ts";
import { captions, renderSpec } from "./timeline.ts";

const line = { text: " Who is there? " };

/** One shot of each kind, with everything that a cut can carry. */
const everything = () => {
  const generations = [
    made("video", "walk", { params: { audio: true } }),
    made("voice", "radio"),
    made("video", "talk", { params: { audio: true } }),
    made("video", "old", { params: { audio: true } }),
    made("voice", "voice", {
      links: { role: "revoice" },
      references: [{ path: "media/lab/old.mp4", role: "audio" }],
    }),
    made("image", "quay"),
    made("music", "theme"),
  ];
  // The sound entries come from these in order: a clip and its read, a line said in its clip, then
  // a muted clip and its new voice. The last two shots add none.
  const shots = [
    {
      selectedTake: "walk",
      read: "radio",
      line: { ...line, through: "radio" as const },
      edit: { inSec: 1, outSec: 3, flip: true, speed: { rate: 2 as const, toSec: 2 } },
    },
    { selectedTake: "talk", lips: true, line },
    { selectedTake: "old", read: "voice", lips: true, line, edit: { ownSound: 0 } },
    { picture: "quay", still: true },
    {},
  ];
  const input = episode("vertical", [scene(shots, "the music cuts out"), scene([{}], "silence")], {
    generations,
    durations: Object.fromEntries(
      generations.map(({ output, kind }) => [output?.path, kind === "music" ? 30 : 4]),
    ),
    card: { durationSec: 8, lines: [], heading: "Made with AI", title: "Harbour Lights" },
  });
  input.production.sound = { music: "media/lab/theme.wav", dialogue: 0.5, musicLevel: 2 };
  return input;
};

/**
 * Drops the first key, which is version, kind or path here, and keeps the rest in the order in
 * which they were set.
 */
const members = (entries: readonly object[]) =>
  entries.map((entry) => Object.keys(entry).slice(1).join(" "));

test("the document holds its members in one order, and leaves out what does not apply", () => {
  const spec = renderSpec(everything(), "cut");
  expect(members([spec])).toEqual([
    "out width height fps picture sound captions captionStyle loudness evenLines evenClips",
  ]);
  expect(members(spec.picture)).toEqual([
    "path inSec durationSec holdSec flip fast",
    "path inSec durationSec holdSec",
    "path inSec durationSec holdSec",
    "path durationSec motion",
    "durationSec label",
    "durationSec label",
    "title heading lines durationSec",
  ]);
  const sound = "atSec inSec durationSec gain";
  expect(members(spec.sound)).toEqual([
    `${sound} fadeInSec fadeOutSec clip fast`,
    `${sound} line through`,
    `${sound} fadeInSec fadeOutSec line clip`,
    `${sound} fadeInSec fadeOutSec clip muted duck`,
    `${sound} line`,
    `${sound} loop fadeInSec fadeOutSec endsOnCut giveWay sourceDurationSec`,
  ]);
  // JSON writes NaN and infinite numbers as null, so this also catches a length that came out as
  // no number.
  expect(JSON.stringify(spec)).not.toContain("null");
});

test("sounds have the levels of the episode, and music gives way to every line", () => {
  const { sound } = renderSpec(everything(), "cut");
  const gains = sound.map(({ gain }) => gain);
  // A clip under a read, the read, a line from its clip, a muted clip and its new voice, and music set too high.
  expect(gains).toEqual([expect.closeTo(0.7 * 0.6), 0.5, 0.5, 0, 0.5, 1]);
  // The three lines join into one span. The fade out is MUSIC_CUT instead of the usual 2 seconds,
  // as the scene's sound has the music cut out, while the fade in is the plain 1.
  expect(sound.at(-1)).toMatchObject({
    durationSec: 16.3,
    fadeInSec: 1,
    fadeOutSec: 0.05,
    giveWay: { spans: [[0, expect.closeTo(12.3)]] },
  });
});

test("the board shows pictures alone, and hears reads alone", () => {
  const spec = renderSpec(everything(), "board");
  // The first three shots have takes but no picture, so they turn to gaps here. The card is for
  // the cut alone.
  expect(spec.picture.map(({ kind }) => kind)).toEqual([
    "gap",
    "gap",
    "gap",
    "still",
    "gap",
    "gap",
  ]);
  expect(spec.sound.map(({ path }) => basename(path))).toEqual([
    "radio.wav",
    "voice.wav",
    "theme.wav",
  ]);
});

test("a line is written while it is heard, else for as long as its shot", () => {
  const late = { line, edit: { lineDelaySec: 0.5 } };
  const input = episode("series", [scene([late, { ...late, read: "read" }])], {
    generations: [made("voice", "read")],
    durations: { "media/lab/read.wav": 1 },
  });
  // The first line starts half a second into its shot and stays until the shot ends at 2. The
  // second starts at 2 + 0.5 and lasts the 1 second of its read, to 3.5.
  expect(captions(input)).toEqual([
    { startSec: 0.5, endSec: 2, text: "Who is there?" },
    { startSec: 2.5, endSec: 3.5, text: "Who is there?" },
  ]);
});

test.each([
  ["vertical", {}, undefined, [720, 1280, true, undefined]],
  ["vertical", { resolution: "1080p" }, false, [1080, 1920, false, undefined]],
  ["series", {}, undefined, [1280, 720, false, undefined]],
  ["film", { resolution: "1080p" }, true, [1920, 1080, true, 138]],
  ["film", { frame: "full" }, undefined, [1280, 720, false, undefined]],
] as const)("a %s with %o has its frame", (format, edited, burnCaptions, frame) => {
  const input = episode(format, [scene([{}])], { edited });
  if (burnCaptions !== undefined) input.production.sound = { burnCaptions };
  const { width, height, captionStyle, letterboxBar } = renderSpec(input, "cut");
  expect([width, height, captionStyle !== undefined, letterboxBar]).toEqual(frame);
});
