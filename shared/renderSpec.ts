import { type FastStretch, spedUp } from "./cut/timing.ts";
import type { SpokenThrough } from "./records.ts";

/** The document that describes a movie to the cut renderer, and the frames that its parts cover. */

export interface ClipPart {
  kind: "clip";
  path: string;
  inSec: number;
  /** Source seconds; the clip's last frame then stays for `holdSec`. */
  durationSec: number;
  holdSec: number;
  flip?: true;
  fast?: FastStretch;
}

export interface StillPart {
  kind: "still";
  path: string;
  durationSec: number;
  motion: "push" | "none";
  flip?: true;
}

export interface GapPart {
  kind: "gap";
  durationSec: number;
  label: string;
}

/** The closing card of a film, as it is worded. */
export interface CreditsCard {
  title: string;
  heading?: string;
  lines: string[];
  durationSec: number;
}

export interface CardPart extends CreditsCard {
  kind: "card";
}

export type PicturePart = ClipPart | StillPart | GapPart | CardPart;

/** Music dips by `db` in these spans of movie seconds, in which lines are heard. */
export interface GiveWay {
  db: number;
  attackSec: number;
  releaseSec: number;
  spans: [number, number][];
}

interface Placed {
  path: string;
  /** Where on the movie's timeline it starts. */
  atSec: number;
  /** Where in the file it starts. */
  inSec: number;
  /** Source seconds. */
  durationSec: number;
  gain: number;
}

interface Faded {
  fadeInSec: number;
  fadeOutSec: number;
}

/** A line that is heard from the shot's own clip. */
interface ClipLine extends Placed, Faded {
  line: true;
  clip: true;
}

/** What a clip sounds like beside its line. */
export interface ClipSound extends Placed, Faded {
  clip: true;
  /** Placed, but not heard. */
  muted?: true;
  /** The file of the new voice, which says the words that this sound still holds, each at the same second. */
  duck?: string;
  fast?: FastStretch;
}

/** A line read by a voice of its own. */
interface ReadSound extends Placed {
  line: true;
  through?: SpokenThrough;
}

export interface MusicSound extends Placed, Faded {
  /** The file starts again at `inSec` whenever it ends too early. */
  loop: true;
  endsOnCut?: true;
  giveWay?: GiveWay;
  sourceDurationSec: number;
}

type Sound = ClipLine | ClipSound | ReadSound | MusicSound;

type MemberOf<Kind> = Kind extends unknown ? keyof Kind : never;
/** Each kind says that it lacks the others' members, so that every entry can be asked for them. */
type Distinct<Kind, Member extends PropertyKey> = Kind extends unknown
  ? Kind & { [Other in Exclude<Member, keyof Kind>]?: never }
  : never;

export type SoundEntry = Distinct<Sound, MemberOf<Sound>>;

export interface Caption {
  startSec: number;
  endSec: number;
  text: string;
}

/** Fractions: `bottom` and `size` of the frame's height, `maxWidth` of its width, `outline` of the letters' size. */
export interface CaptionStyle {
  bottom: number;
  size: number;
  maxWidth: number;
  outline: number;
}

/**
 * Members stand in this order and are left out rather than null: a hash of the written text tells
 * whether a movie is still the one that its records describe.
 */
export interface RenderSpec {
  version: 1;
  out: string;
  width: number;
  height: number;
  fps: number;
  picture: PicturePart[];
  sound: SoundEntry[];
  captions?: Caption[];
  captionStyle?: CaptionStyle;
  loudness: number;
  evenLines: number;
  evenClips: number;
  letterboxBar?: number;
}

/** The files that a movie plays, each once. */
export const playedFiles = ({ picture, sound }: Pick<RenderSpec, "picture" | "sound">) =>
  new Set([...picture, ...sound].flatMap((entry) => ("path" in entry ? [entry.path] : [])));

/** How long a part is on screen. */
export const shownSec = (part: PicturePart): number =>
  part.kind === "clip" ? spedUp(part.durationSec, part.fast) + part.holdSec : part.durationSec;

/** The first frame boundary at or after a time. */
export function frameEdge(seconds: number, fps: number): number {
  return Math.max(0, Math.ceil(seconds * fps - 1e-6));
}

/**
 * The frames that parts of these lengths cover when they play back to back. Edges come from the
 * running sum: lengths rounded one by one would drift away from the sound.
 */
export function frameSpans(
  lengths: readonly number[],
  fps: number,
): { from: number; to: number }[] {
  let end = 0;
  return lengths.map((length) => {
    const from = frameEdge(end, fps);
    end += length;
    return { from, to: frameEdge(end, fps) };
  });
}
