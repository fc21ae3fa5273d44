import type { SoundEntry } from "../renderSpec.ts";
import { comesBack, crashesIn, cueOf, cutsOut, enteredAfter } from "./cues.ts";
import { placedSec } from "./sound.ts";

/** Where in the cut the episode's music plays, as its scenes' cues ask. Times are seconds of the movie. */

/** Music cued after a line enters this long after it. */
const MUSIC_BEAT = 0.5;
/** The fade at an edge that cuts in or out. */
export const MUSIC_CUT = 0.05;
/** How the music dips under lines. */
export const MUSIC_GIVES_WAY = { db: 8, attackSec: 0.12, releaseSec: 0.4 };

export type Span = [from: number, to: number];
type Times = readonly (number | undefined)[];

/** Scenes that the music hears as one, with the cue that holds for them. */
export interface MusicScene {
  music?: string;
}

/** A line that is heard in the cut. */
export interface HeardLine {
  /** The index of its music scene. */
  scene: number;
  text: string;
  endSec: number;
}

const saysNothing = (scene: MusicScene): boolean => !scene.music?.trim();
/** The edges of scenes are running sums: two that are one may differ in their last digits. */
const meets = (a: number | undefined, b: number): boolean =>
  a !== undefined && Math.abs(a - b) <= 1e-6;

/** A scene without a cue goes on with the music of the one before. */
export function musicScenes(scenes: readonly MusicScene[]): {
  scenes: readonly MusicScene[];
  of: number[];
} {
  const heard: MusicScene[] = [];
  const of = scenes.map((scene, n) => {
    if (n === 0 || !saysNothing(scene)) {
      heard.push(scene.music === undefined ? {} : { music: scene.music });
    }
    return heard.length - 1;
  });
  return { scenes: heard, of };
}

const plain = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[‘’]/g, "'")
    .replace(/[^\p{L}\p{N}']+/gu, " ")
    .trim();

/** When the music of each scene enters, where its cue names a line that is heard. */
export const musicEntries = (
  scenes: readonly MusicScene[],
  heard: readonly HeardLine[],
): (number | undefined)[] =>
  scenes.map(({ music }, n) => {
    const words = plain(enteredAfter(music) ?? "");
    const line = heard.find(({ scene, text }) => scene === n && plain(text).includes(words));
    return words && line ? line.endSec + MUSIC_BEAT : undefined;
  });

/**
 * The spans that the music plays under. `cursor` is the end of the pictures, `end` that of the movie.
 * A scene that took no time has no start and no end.
 */
export function musicSpans(
  scenes: readonly MusicScene[],
  starts: Times,
  ends: Times,
  cursor: number,
  end: number,
  entries: Times = [],
): Span[] {
  if (scenes.every(saysNothing)) return [[0, end]];

  const spans: Span[] = [];
  let carried = 0;
  for (const [n, scene] of scenes.entries()) {
    const late = carried;
    carried = 0;
    const start = starts[n];
    const sceneEnd = ends[n];
    if (!cueOf(scene.music) || start === undefined || sceneEnd === undefined) continue;

    const from = Math.max(start, late, entries[n] ?? 0);
    const last = spans.at(-1);
    if (from >= sceneEnd) {
      carried = from;
      if (n === scenes.length - 1 && from < end) spans.push([from, end]);
    } else if (last && meets(last[1], from) && !cutsOut(scenes[n - 1]?.music)) {
      last[1] = sceneEnd;
    } else {
      spans.push([from, sceneEnd]);
    }
  }
  const last = spans.at(-1);
  if (last && meets(last[1], cursor)) last[1] = end;
  return spans;
}

/** Which spans start or stop on a cut, where others fade. */
export const musicEdges = (
  scenes: readonly MusicScene[],
  spans: readonly Span[],
  starts: Times,
  ends: Times,
  end: number,
): { cutIn: boolean; cutOut: boolean }[] =>
  spans.map(([from, to]) => ({
    cutIn: scenes.some(
      ({ music }, n) => meets(starts[n], from) && (n === 0 ? crashesIn(music) : comesBack(music)),
    ),
    cutOut: end - to > 1e-6 && scenes.some(({ music }, n) => meets(ends[n], to) && cutsOut(music)),
  }));

/** The spans in which lines are spoken; between two that are close the music would not come back up. */
export function lineSpans(sounds: readonly SoundEntry[]): Span[] {
  const lines = sounds
    .filter((sound) => sound.line && placedSec(sound) > 0)
    .map((sound): Span => [sound.atSec, sound.atSec + placedSec(sound)])
    .sort(([a], [b]) => a - b);
  const { attackSec, releaseSec } = MUSIC_GIVES_WAY;
  const spans: Span[] = [];
  for (const [from, to] of lines) {
    const last = spans.at(-1);
    if (last && from - last[1] < attackSec + releaseSec) last[1] = Math.max(last[1], to);
    else spans.push([from, to]);
  }
  return spans;
}

/** What the empty field of a scene's cue says the music does there. */
export function uncuedMusic(
  scenes: readonly MusicScene[],
  index: number,
): "before" | "none" | "everywhere" {
  if (index > 0) return "before";
  return scenes.every(saysNothing) ? "everywhere" : "none";
}
