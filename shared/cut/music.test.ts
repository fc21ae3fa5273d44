import { expect, test } from "vitest";
import type { SoundEntry } from "../renderSpec.ts";
import { lineSpans, musicEdges, musicEntries, musicScenes, musicSpans } from "./music.ts";

/** Scenes of ten seconds each, under these cues; the movie runs two seconds past its pictures. */
function film(cues: string[], entries: (number | undefined)[] = []) {
  const { scenes, of } = musicScenes(cues.map((music) => ({ music })));
  const starts = scenes.map((_, k) => of.indexOf(k) * 10);
  const ends = scenes.map((_, k) => (of.lastIndexOf(k) + 1) * 10);
  const cursor = cues.length * 10;
  const spans = musicSpans(scenes, starts, ends, cursor, cursor + 2, entries);
  return { spans, edges: musicEdges(scenes, spans, starts, ends, cursor + 2) };
}

test.each([
  ["no cue at all: the whole movie", ["", " "], [[0, 22]]],
  ["only silence: nothing", ["none"], []],
  [
    "a first scene without a cue is silent when a later one has one",
    ["", "", "strings"],
    [[20, 32]],
  ],
  ["a scene without a cue goes on", ["strings", "", "none"], [[0, 20]]],
  ["two cued scenes are one span", ["No music.", "strings", "strings"], [[10, 32]]],
  [
    "a cue that cuts out ends its span",
    ["it cuts out", "strings"],
    [
      [0, 10],
      [10, 22],
    ],
  ],
])("%s", (_, cues, spans) => {
  expect(film(cues).spans).toEqual(spans);
});

test("a late entry waits for one scene only", () => {
  const cues = ["strings", "drums", "horns"];
  expect(film(cues, [12]).spans).toEqual([[12, 32]]);
  expect(film(["strings", "none", "horns"], [25]).spans).toEqual([[20, 32]]);
  expect(film(cues, [undefined, undefined, 31]).spans).toEqual([
    [0, 20],
    [31, 32],
  ]);
  expect(film(cues, [undefined, undefined, 40]).spans).toEqual([[0, 20]]);
});

test("music starts and stops on a cut where the cues say so", () => {
  const cuts = { cutIn: true, cutOut: true };
  expect(film(["the theme returns, then cuts out", "none"]).edges).toEqual([
    { cutIn: false, cutOut: true },
  ]);
  expect(film(["none", "the theme returns, then cuts out", "none"]).edges).toEqual([cuts]);
  expect(film(["drums crash in, then it cuts out"]).edges).toEqual([
    { cutIn: true, cutOut: false },
  ]);
});

test("a scene's music enters after the line that its cue quotes", () => {
  const scenes = [
    { music: "after “I Know!”" },
    { music: "after “I know”" },
    { music: "after “…”" },
  ];
  const heard = [
    { scene: 0, text: "Oh, I know that.", endSec: 4 },
    { scene: 1, text: "No.", endSec: 12 },
    { scene: 2, text: "Yes.", endSec: 22 },
  ];
  expect(musicEntries(scenes, heard)).toEqual([4.5, undefined, undefined]);
});

test("lines half a second apart dip the music once", () => {
  const line = (atSec: number, durationSec: number): SoundEntry => ({
    path: "read.mp3",
    atSec,
    inSec: 0,
    durationSec,
    gain: 1,
    line: true,
  });
  const sounds = [line(5, 1), line(0, 2), line(0.5, 1), line(2.5, 1), line(9, 0)];
  expect(lineSpans(sounds)).toEqual([
    [0, 3.5],
    [5, 6],
  ]);
});
