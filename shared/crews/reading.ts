import type { Crew, CrewModels, CrewStarts, FormatId, MusicPlan } from "../records.ts";
import { isRecord } from "../values.ts";
import { CREW_SCHEMA, DEFAULT_MODELS } from "./crews.ts";
import { VERTICAL_CRAFT } from "./texts.ts";

/** A show, or a format and a crew: all that a crew is read from. */
export interface Crewed {
  format: FormatId;
  crew?: Crew | undefined;
}

/** A show's crew as every consumer reads it, with the switches that follow from its age. */
export interface CrewReading {
  /** False for a show from before crews, which has no copy. */
  saved: boolean;
  id: string;
  schema: number;
  models: CrewModels;
  sound: boolean;
  rules: string[];
  music?: MusicPlan | undefined;
  structure?: string | undefined;
  camera?: string | undefined;
  averageShotSec?: number | undefined;
  shotLengths: string;
  keyLines: string;
  starts?: CrewStarts | undefined;
  /** Whether the cut trims clips to the plan, and whether it ends on a credits card. */
  cut: { toPlan: boolean; card: boolean };
  /** Whether clips are asked a second longer than their shot. */
  handle: boolean;
  wording: "episode" | "model";
  lips: "lips-model" | "clip-model";
  lettering: "lettering-model" | "stills-model";
  framing: "over" | "face";
  shots: "plain" | "directed";
}

/** A crew whose file may have lost any of its models. */
type ReadableCrew = Omit<Crew, "models"> & { models: Partial<CrewModels> };

/** The same crew with its models an object and its rules a list of texts, whatever its file holds. */
export const readable = (crew: Crew): ReadableCrew => ({
  ...crew,
  models: isRecord(crew.models) ? crew.models : {},
  rules: Array.isArray(crew.rules) ? crew.rules.filter((rule) => typeof rule === "string") : [],
});

export const crewModels = (show: Partial<Crewed> | undefined): CrewModels => {
  const { text, image, video } = DEFAULT_MODELS;
  return { text, image, video, ...(show?.crew && readable(show.crew).models) };
};

export function crewOf(show: Crewed): CrewReading {
  const copy = show.crew ? readable(show.crew) : undefined;
  const saved = copy !== undefined;
  const schema = copy ? (copy.schema ?? 1) : 0;
  const film = show.format === "film";
  const craft = copy && (film || schema >= CREW_SCHEMA) ? copy : undefined;
  return {
    saved,
    id: copy?.id ?? "legacy",
    schema,
    models: crewModels(show),
    sound: copy?.sound ?? false,
    rules: craft?.rules ?? [],
    music: copy?.music,
    structure: craft?.structure,
    camera: craft?.camera,
    averageShotSec: craft?.averageShotSec,
    shotLengths: craft?.shotLengths || VERTICAL_CRAFT.shotLengths,
    keyLines: craft?.keyLines || VERTICAL_CRAFT.keyLines,
    starts: copy?.starts,
    cut: { toPlan: craft !== undefined, card: saved && film },
    handle: saved,
    wording: saved ? "model" : "episode",
    lips: saved ? "clip-model" : "lips-model",
    lettering: saved ? "stills-model" : "lettering-model",
    framing: craft ? "face" : "over",
    shots: craft ? "directed" : "plain",
  };
}

/** Whether the writer is asked which lines are said on camera. */
export const asksOnCamera = (show: Crewed): boolean =>
  show.format === "film" || crewOf(show).shots === "directed";
