import type { Catalog } from "../../../shared/catalog/types.ts";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { CREW_ROLES, type CrewReleases } from "../../../shared/crews/crews.ts";
import { crewStamp } from "../../../shared/crews/hashes.ts";
import { resolutionOf } from "../../../shared/crews/newOwn.ts";
import type { CreateCrewAsk, OwnCrewRead } from "../../../shared/crews/ownAsks.ts";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import { stamped } from "../../../shared/crews/reset.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { WindowIntent } from "../../../shared/intents.ts";
import type { Crew, CrewRole, FormatId, Show } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { seasonLength } from "../../../shared/show/season.ts";
import { isGoneFromRole, overrideOfRole } from "./roles.ts";

/** Whose crew is adjusted: a show's, one of the creator's own, or one of Mivo's for a show that is about to be made. */
export type AdjustTarget =
  | { kind: "show"; project: ProjectView; show: Show }
  | { kind: "own"; file: OwnCrewFile }
  | { kind: "new"; format: FormatId; crew: string; starts: CreateCrewAsk["starts"] };

/** What came of it, for whoever opened the dialog. */
export interface AdjustDone {
  /** For a toast. */
  text: string;
  /** Takes back what changed in the show. */
  inverse?: WindowIntent;
  /** The crew of the creator's own that was written. */
  saved?: OwnCrewRead & { name: string };
}

export const formatOf = (target: AdjustTarget): FormatId => {
  switch (target.kind) {
    case "show":
      return target.show.format;
    case "own":
      return target.file.format;
    case "new":
      return target.format;
  }
};

export function adjustTargetCrew(target: AdjustTarget, releases: CrewReleases): Crew {
  switch (target.kind) {
    case "show":
      return stamped(target.show, releases) ?? newShowCrew(target.show.format);
    case "own":
      return target.file.crew;
    case "new":
      return newShowCrew(target.format, target.crew);
  }
}

/** What models are offered for, and what an episode is priced by. */
export type AdjustContext = Pick<Show, "format" | "resolution" | "targetSec" | "models">;

export function contextOf(target: AdjustTarget, crew: Crew): AdjustContext {
  if (target.kind === "show") return target.show;
  const format = formatOf(target);
  const targetSec =
    target.kind === "new"
      ? target.starts.targetSec
      : (crew.starts?.targetSec ?? FORMATS[format].targetSec);
  return { format, resolution: resolutionOf(crew), targetSec };
}

/** How far a show is written. */
export interface Written {
  episodes: number;
  /** Whether no episode is left to write: each keeps its crew until the creator changes it over. */
  isAll: boolean;
  /** Then the show's crew stays as it is, unless one of its models is not offered now. */
  isClosed: boolean;
}

export function writtenOf(target: AdjustTarget, catalog?: Catalog): Written {
  if (target.kind !== "show") return { episodes: 0, isAll: false, isClosed: false };
  const { show, project } = target;
  const episodes = project.productions.length;
  const season = seasonLength(show);
  const isAll = show.format !== "film" && season > 0 && episodes >= season;
  const { models } = crewOf(show);
  const hasGone = (role: CrewRole): boolean =>
    [models[role], overrideOfRole(role, show.models ?? {})].some(
      (key) => key && isGoneFromRole(catalog, role, key),
    );
  return { episodes, isAll, isClosed: isAll && !CREW_ROLES.some(hasGone) };
}

/** Another key for a target means that what the creator looks at is no longer so. */
export function adjustTargetKey(target: AdjustTarget): string {
  if (target.kind !== "show") return "";
  const { show, project } = target;
  const { style, styleNote = "" } = show;
  return JSON.stringify([
    crewStamp(show),
    project.productions.length,
    style,
    styleNote,
    seasonLength(show),
  ]);
}
