import type { HandlerResult } from "../handlerResult.ts";
import type { ApplyAnswer, CrewAdjustment, CrewGroup, CrewRead } from "../intents.ts";
import type { FormatId, StyleId } from "../records.ts";
import type { OwnCrewFile } from "./ownFile.ts";

/** What the window asks about the creator's own crews. */

/** A crew as the window had read it. */
export interface OwnCrewRead {
  id: string;
  rev: number;
}

export interface SaveCrewAsk extends CrewRead {
  adjustment: CrewAdjustment;
  name: string;
}

export interface RenameCrewAsk extends OwnCrewRead {
  name: string;
}

/** A file that doesn't read goes by the fingerprint that it was listed with. */
export interface RemoveCrewAsk {
  id: string;
  rev?: number;
  fingerprint?: string;
}

export interface EditCrewAsk extends OwnCrewRead {
  adjustment: CrewAdjustment;
  asNew?: { name: string };
}

export interface UpdateCrewAsk extends OwnCrewRead {
  version: number;
  take: CrewGroup[];
}

export interface DeclineCrewAsk extends OwnCrewRead {
  version: number;
}

export interface CreateCrewAsk {
  format: FormatId;
  /** A released crew's id. */
  base: string;
  adjustment: CrewAdjustment;
  name: string;
  starts: { targetSec: number; style: StyleId; styleNote?: string };
}

export type OwnCrewResult<Done extends object = { file: OwnCrewFile }> = HandlerResult<Done>;

/** The show's crew adjusted and saved as a crew of the creator's own, in one step. */
export type AdjustedCrew =
  | (Extract<ApplyAnswer, { ok: true }> & { saved: OwnCrewRead })
  | Extract<ApplyAnswer, { ok: false }>;

export type ImportedFile = { file: string } & (
  | { outcome: "added"; id: string; name: string }
  | { outcome: "already"; name: string }
  | { outcome: "refused"; message: string }
);

export interface ImportedCrews {
  canceled: boolean;
  files: ImportedFile[];
}
