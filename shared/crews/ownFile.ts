import type { Crew, FormatId } from "../records.ts";
import { copy } from "../values.ts";
import { oneLine, startOf } from "../words.ts";

/** The files of the creator's own crews: what one holds, in the library and on its way to another Mac. */

/** A crew of the creator's own, as its file holds it. */
export interface OwnCrewFile {
  kind: "mivo-crew";
  format: FormatId;
  crew: Crew;
  savedAt: string;
  /** One more at every save. */
  rev: number;
}

const OWN_CREW_ID = /^crew_[a-z0-9]{12}$/;
export const isOwnCrew = (id: unknown): id is string =>
  typeof id === "string" && OWN_CREW_ID.test(id);

export const CREW_NAME_MAX = 80;
export const cleanName = (name: string): string => startOf(oneLine(name), CREW_NAME_MAX);

export const ownShowCopy = (file: OwnCrewFile): Crew => copy(file.crew);

/** What is read of a file that another Mac exported. */
export type SharedCrewFile = Pick<OwnCrewFile, "format" | "crew">;

export const CREW_FILE_EXT = "mivocrew";
export const CREW_FILE_MAX = 1024 * 1024;

/** The longest style note of a show, and so of what a crew starts a show with. */
export const STYLE_NOTE_MAX = 100_000;

/** A crew file in the library. One that does not read goes only by its fingerprint. */
export type OwnCrewEntry =
  | { id: string; readable: true; file: OwnCrewFile }
  | { id: string; readable: false; fingerprint: string };
