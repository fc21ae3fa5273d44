import type { Catalog } from "../catalog/types.ts";
import type { CrewAdjustment } from "../intents.ts";
import type { ClipResolution, Crew, CrewStarts, FormatId } from "../records.ts";
import { FORMATS } from "../show/formats.ts";
import { copy } from "../values.ts";
import { adjustedCopy, adjustmentOf, checkAdjustment, type UnfitAdjustment } from "./adjust.ts";
import { newShowCrew, offersCrew } from "./copies.ts";
import {
  CREW_RELEASES,
  CREW_SCHEMA,
  type CrewReleases,
  DEFAULT_RESOLUTION,
  releasesOf,
} from "./crews.ts";
import { baseOf } from "./groups.ts";
import { cleanName, type OwnCrewFile, type SharedCrewFile } from "./ownFile.ts";
import { crewOf } from "./reading.ts";
import { resetCopy } from "./reset.ts";
import { unoffered } from "./roles.ts";

/** How a crew of the creator's own is made: from a released crew, or from a file that another Mac exported. */

export interface NewOwnCrew {
  id: string;
  name: string;
  format: FormatId;
  from: Crew;
  starts: CrewStarts;
  savedAt: string;
}

/** A style note of only spaces is none. */
export function cleanStarts({ styleNote, ...others }: CrewStarts): CrewStarts {
  const note = styleNote?.trim();
  return note ? { ...others, styleNote: note } : others;
}

export function newOwnCrew({ id, name, format, from, starts, savedAt }: NewOwnCrew): OwnCrewFile {
  const { origin, ...crew } = copy(from);
  return {
    kind: "mivo-crew",
    format,
    crew: {
      ...crew,
      id,
      name: cleanName(name),
      starts: cleanStarts(starts),
      // A version that was set aside belongs to the show it was set aside in.
      ...(origin && {
        origin: {
          release: origin.release,
          ...(origin.writing && { writing: origin.writing }),
        },
      }),
    },
    savedAt,
    rev: 1,
  };
}

export const resolutionOf = ({ starts }: Crew): ClipResolution =>
  starts?.resolution ?? DEFAULT_RESOLUTION;

/** Why no crew is made. */
export type UnmadeCrew = UnfitAdjustment | { code: "crew_unknown_base" | "crew_newer" };

/** What the crews in force and the catalog are when a crew is made. */
interface Offered {
  catalog: Catalog | undefined;
  releases?: CrewReleases;
}

interface Adjusting extends Offered {
  base: Crew;
  format: FormatId;
  resolution: ClipResolution;
  adjustment: CrewAdjustment;
}

/** The base adjusted, once each of its roles has a model that a show of this format can use. */
function usableCrew(adjusting: Adjusting): Crew | UnfitAdjustment {
  const { base, format, resolution, adjustment, catalog, releases = CREW_RELEASES } = adjusting;
  const show = { format, resolution };
  const unfit = checkAdjustment({ catalog, show, copy: base, adjustment, clear: [] });
  if (unfit) return unfit;
  const crew = adjustedCopy({ copy: base, format, adjustment, releases });
  return unoffered(catalog, show, crew) ?? crew;
}

interface FromMivo extends Offered {
  format: FormatId;
  /** The id of a released crew. */
  base: string;
  adjustment: CrewAdjustment;
}

/** A released crew as the creator adjusted it before any show exists. */
export function crewFromMivo(
  from: FromMivo,
): { crew: Crew; resolution: ClipResolution } | UnmadeCrew {
  if (!offersCrew(from.format, from.base)) return { code: "crew_unknown_base" };
  const base = newShowCrew(from.format, from.base);
  const resolution = resolutionOf(base);
  const crew = usableCrew({ ...from, base, resolution });
  return "code" in crew ? crew : { crew, resolution };
}

/** A new show needs each of these, and may have a style note. */
type ShowStarts = Required<Omit<CrewStarts, "styleNote">> & Pick<CrewStarts, "styleNote">;

/** What an imported crew starts a show with, and its base where the file gives nothing that the format takes. */
function startsOf({ starts = {} }: Crew, format: FormatId, base: Crew): ShowStarts {
  const { minSec, maxSec, targetSec } = FORMATS[format];
  const asked = starts.targetSec ?? 0;
  const styleNote = starts.styleNote?.trim();
  return {
    targetSec: asked >= minSec && asked <= maxSec ? asked : (base.starts?.targetSec ?? targetSec),
    style: starts.style ?? base.starts?.style ?? "photoreal",
    resolution: starts.resolution ?? resolutionOf(base),
    ...(styleNote && { styleNote }),
  };
}

export interface ImportedCrew {
  crew: Crew;
  /** Empty where the file names none. */
  name: string;
  starts: ShowStarts;
}

/** The release that an exported crew rests on, as this desk has it, with the writing that the crew kept. */
function importBase(
  { format, crew }: SharedCrewFile,
  releases: CrewReleases,
): Crew | "crew_unknown_base" | "crew_newer" {
  const { origin } = crew;
  if (!origin || !offersCrew(format, origin.release.id)) return "crew_unknown_base";
  const { release, writing } = origin;
  const { id, version } = release;
  const newest = releasesOf(releases, id)?.at(-1)?.version ?? 0;
  if (version > newest) return "crew_newer";
  // A crew whose release is not listed as it was counts as its own base.
  const isListed = (group: "sound" | "writing"): boolean =>
    baseOf(crew, origin, group, format, releases) !== crew;
  if (!isListed("sound") || !isListed("writing")) return "crew_unknown_base";
  if ((crew.schema ?? 1) > CREW_SCHEMA) return "crew_newer";
  const kept = writing && { writing: { version: writing.version, hash: writing.hash } };
  const base = resetCopy({ format, crew: { ...crew, origin: { release, ...kept } } }, releases);
  return base && crewOf({ format, crew: base }).schema >= CREW_SCHEMA ? base : "crew_unknown_base";
}

/**
 * The crew of a file from elsewhere, made anew from the release it names: of the file's own words only the
 * name, the style note and the writer's rules are taken over, which the creator can read and change.
 */
export function importCrew(from: Offered & { file: SharedCrewFile }): ImportedCrew | UnmadeCrew {
  const { file, catalog, releases = CREW_RELEASES } = from;
  const { format, crew: theirs } = file;
  const base = importBase(file, releases);
  if (typeof base === "string") return { code: base };
  const starts = startsOf(theirs, format, base);
  const adjustment = adjustmentOf({ copy: theirs, format, releases });
  const { resolution } = starts;
  const crew = usableCrew({ base, format, resolution, adjustment, catalog, releases });
  return "code" in crew ? crew : { crew, name: cleanName(theirs.name ?? ""), starts };
}
