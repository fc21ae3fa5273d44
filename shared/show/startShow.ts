import { newShowCrew } from "../crews/copies.ts";
import { resolutionOf } from "../crews/newOwn.ts";
import type { Crew, FormatId, Show, StyleId } from "../records.ts";
import { FORMATS } from "./formats.ts";

/** What the creator chose for a new show. */
export interface CreateShowInput {
  format: FormatId;
  idea: string;
  style: StyleId;
  styleNote?: string;
  language: string;
  targetSec: number;
  seasonSize?: number;
  /** A script pasted in place of an idea. */
  script?: string;
  /** A crew that ships with the desk, or one of the creator's own, then with its hash as it was shown. */
  crew?: string;
  ownHash?: string;
}

/** The record of a new show. `own` is its copy of one of the creator's own crews. */
export function startShow(request: CreateShowInput, title: string, own?: Crew): Show {
  const { format, idea, style, styleNote, language, targetSec, script } = request;
  const seasonSize = request.seasonSize ?? FORMATS[format].seasonSize;
  const crew = own ?? newShowCrew(format, request.crew);
  return {
    format,
    title,
    logline: "",
    idea: script ?? idea,
    style,
    ...(styleNote !== undefined && { styleNote }),
    language,
    targetSec,
    ...(seasonSize !== undefined && { seasonSize }),
    plan: [],
    places: [],
    resolution: resolutionOf(crew),
    ...(script !== undefined && { pasted: true }),
    crew,
  };
}
