import type { FormatId, ShotSize } from "../../shared/records.ts";
import type { Still } from "./drawing.ts";
import type { Score } from "./music.ts";

/** A sample show as it is written here: one episode without a word, told in still pictures. */
export interface Sample<Picture extends string = string> {
  /** Lower-case letters: the name of its folder and of its records. */
  id: string;
  title: string;
  format: FormatId;
  logline: string;
  styleNote: string;
  episode: { title: string; summary: string; hook?: string; cliffhanger?: string };
  pictures: Readonly<Record<Picture, Still>>;
  /** The picture that stands for the whole show. */
  poster: Picture;
  cast: readonly Person<Picture>[];
  places: readonly Place<Picture>[];
  shots: readonly SampleShot<Picture>[];
  /** What the music does, as a scene's cue says it. */
  music: string;
  score: Score;
}

interface Person<Picture> {
  name: string;
  role: string;
  look: string;
  personality: string;
  portrait: Picture;
  body: Picture;
}

interface Place<Picture> {
  name: string;
  look: string;
  picture: Picture;
}

interface SampleShot<Picture> {
  picture: Picture;
  description: string;
  size: ShotSize;
  seconds: number;
  /** The names of those whom it shows, and of where they are. */
  cast: readonly string[];
  place: string;
}
