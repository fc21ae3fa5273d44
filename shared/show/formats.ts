import type { FormatId, Production, Show } from "../records.ts";

/** What makes a show a vertical micro-drama, a series or a short film. */
export interface FormatSpec {
  format: FormatId;
  /** A season of numbered episodes, or one film told in scenes. */
  plan: "episodes" | "scenes";
  ratio: "9:16" | "16:9";
  targetSec: number;
  /** The shortest and the longest target that a crew may start a show with. */
  minSec: number;
  maxSec: number;
  seasonSize?: number;
  shotSec: { min: number; max: number };
  /** The most sentences in one spoken line. */
  lineSentences?: number;
  /** Whether the cut burns captions in when the episode does not say. */
  burnCaptions: boolean;
  /** The picture ratio to which letterbox bars crop the frame. */
  letterbox?: number;
  loudness: number;
  /** How the format tells a story, for the writer. */
  structure: string;
}

export const FORMAT_IDS: readonly FormatId[] = ["vertical", "series", "film"];

export const FORMATS: Readonly<Record<FormatId, FormatSpec>> = {
  vertical: {
    format: "vertical",
    plan: "episodes",
    ratio: "9:16",
    targetSec: 75,
    minSec: 45,
    maxSec: 150,
    seasonSize: 30,
    shotSec: { min: 2, max: 6 },
    lineSentences: 2,
    burnCaptions: true,
    loudness: -14,
    structure: [
      "This is a vertical micro-drama, watched on a phone and often muted at first: the picture has to tell the story before anyone is heard.",
      "Open on a hook within the first 3 seconds: a secret found out, an accusation or a slap, already under way when the episode starts.",
      "The middle holds one escalation, which raises the price of what the hook set off.",
      "The last 5 seconds are a cliffhanger, a question that only the next episode answers.",
      "Film in close-ups and reaction shots that read on a phone held at arm's length.",
      "Dialogue carries the episode: never more than two shots in a row without a line, at most one line per shot, and at most two short sentences in it.",
      "The last shot is the cliffhanger itself, not the moment that comes after it.",
      "Keep emotions heightened and clear, and let every episode move the season one step.",
    ].join(" "),
  },
  series: {
    format: "series",
    plan: "episodes",
    ratio: "16:9",
    targetSec: 300,
    minSec: 60,
    maxSec: 600,
    seasonSize: 8,
    shotSec: { min: 2, max: 8 },
    burnCaptions: false,
    loudness: -14,
    structure: [
      "This is a recurring series with a recurring cast.",
      "Open cold on a moment that works on its own, then let the story start, and end on a button, not on a cliffhanger.",
      "Characters stay true to themselves from episode to episode, and running gags return with a new twist.",
      "Lines have the rhythm of a joke, set-up, pause and turn, with room for the reaction of the person they land on.",
    ].join(" "),
  },
  film: {
    format: "film",
    plan: "scenes",
    ratio: "16:9",
    targetSec: 120,
    minSec: 60,
    maxSec: 900,
    shotSec: { min: 2, max: 10 },
    burnCaptions: false,
    letterbox: 2.39,
    loudness: -16,
    structure: [
      "This is a short film told in scenes.",
      "What is planted early pays off late.",
      "Images come before explanation, and silence is allowed.",
      "Each scene has a want, an obstacle and a turn.",
      "The film's last image answers its first.",
    ].join(" "),
  },
};

/** Higher than wide. */
export const isUpright = (format: FormatId): boolean => FORMATS[format].ratio === "9:16";

export const letterboxOf = (show: Pick<Show, "format" | "frame">): number | undefined =>
  show.frame === "full" ? undefined : FORMATS[show.format].letterbox;

/** Whether the episode's movie has its captions in the picture. */
export const burnsCaptions = (
  { format }: Pick<Show, "format">,
  { sound }: Pick<Production, "sound">,
): boolean => sound?.burnCaptions ?? FORMATS[format].burnCaptions;

/** The height of each of the two bars that crop a frame to the ratio, in pixels. */
export function letterboxBar(width: number, height: number, ratio: number): number {
  return Math.max(0, Math.round((height - width / ratio) / 2));
}
