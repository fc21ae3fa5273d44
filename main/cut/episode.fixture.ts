/*
 * Builds the shows, scenes and takes that the tests of the cut start from. Takes get a path made
 * of their id and kind, scenes hold shots, and an episode wraps scenes into a full render input
 * whose parts a test may replace.
 */
import { newShowCrew } from "../../shared/crews/copies.ts";
import type { FormatId, Sequence, Shot, Show, Take, TakeKind } from "../../shared/records.ts";
import { shot, take } from "../store/commands/commands.fixture.ts";
import type { RenderInput } from "./timeline.ts";

/** Episodes for the tests of the cut. */

const EXTENSIONS: Record<TakeKind, string> = {
  image: "png",
  video: "mp4",
  voice: "wav",
  music: "wav",
};

/** A take whose file is named for it. */
export const made = (kind: TakeKind, id: string, members: Partial<Take> = {}): Take =>
  take(id, {
    kind,
    output: { path: `media/lab/${id}.${EXTENSIONS[kind]}`, mediaType: "" },
    ...members,
  });

/**
 * Shots are numbered from shot_1 and last two seconds unless told otherwise. The scene's id is
 * fixed, so two scenes made here share it.
 */
export const scene = (shots: Partial<Shot>[], music?: string): Sequence => ({
  id: "seq_one",
  title: "",
  summary: "",
  shots: shots.map((members, n) => shot(`shot_${n + 1}`, { durationSec: 2, ...members })),
  ...(music !== undefined && { music }),
});

export function episode(
  format: FormatId,
  sequences: Sequence[],
  more: Partial<RenderInput> & { edited?: Partial<Show> } = {},
): RenderInput {
  // The edits go into the show, while the other members replace whole parts of the input.
  const { edited, ...members } = more;
  // A fixed time keeps the fixture the same on every run.
  const at = "2026-01-01T00:00:00.000Z";
  const show: Show = {
    format,
    title: "Harbour Lights",
    logline: "A harbour keeps its secrets.",
    idea: "",
    style: "painted",
    language: "en",
    targetSec: 60,
    plan: [],
    places: [],
    resolution: "720p",
    crew: newShowCrew(format),
    ...edited,
  };
  // The given members come last and are not merged: passing a production replaces all of this one.
  return {
    show,
    production: {
      id: "prod_one",
      status: "direction",
      scripts: [],
      notes: [],
      createdAt: at,
      updatedAt: at,
      title: "The Bell",
      logline: "A bell rings at night.",
      brief: { audience: "", centralPoint: "", format, tone: "", lengthSec: 60 },
      sequences,
    },
    characters: [],
    generations: [],
    root: "/shows/harbour",
    durations: {},
    out: "/shows/harbour/media/cuts/prod_one-cut.mp4",
    ...members,
  };
}
