import type { CrewGroup } from "../intents.ts";
import type { Crew, CrewStarts, FormatId } from "../records.ts";
import { copy } from "../values.ts";
import { CREW_RELEASES, type CrewReleases } from "./crews.ts";
import { type CrewUpdateResult, crewUpdate, takeField } from "./merge.ts";
import { type CrewOffer, crewOffer } from "./offers.ts";

/** A crew of the creator's own, as its file holds it. */
export interface OwnCrewFile {
  kind: "mivo-crew";
  format: FormatId;
  crew: Crew;
  savedAt: string;
  /** One more at every save. */
  rev: number;
}

export const OWN_CREW_ID = /^crew_[a-z0-9]{12}$/;
export const isOwnCrew = (id: unknown): id is string =>
  typeof id === "string" && OWN_CREW_ID.test(id);

export const CREW_NAME_MAX = 80;
/** Half a character, as the cut may leave one, does not reach the window: the crew would have other prints there. */
export const cleanName = (name: string): string =>
  name
    .replace(/\s+/gu, " ")
    .trim()
    .slice(0, CREW_NAME_MAX)
    .replace(/\p{Surrogate}/gu, "")
    .trim();

export interface NewOwnCrew {
  id: string;
  name: string;
  format: FormatId;
  from: Crew;
  starts: CrewStarts;
  savedAt: string;
}

export function newOwnCrew({ id, name, format, from, starts, savedAt }: NewOwnCrew): OwnCrewFile {
  const { origin, ...crew } = copy(from);
  const { styleNote, ...others } = starts;
  const note = styleNote?.trim();
  return {
    kind: "mivo-crew",
    format,
    crew: {
      ...crew,
      id,
      name: cleanName(name),
      starts: note ? { ...others, styleNote: note } : others,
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

export const ownShowCopy = (file: OwnCrewFile): Crew => copy(file.crew);

/** The crew under the id of the release that it is based on: so it can be compared and updated like a show's. */
export const asItsRelease = ({ crew }: OwnCrewFile): Crew | undefined =>
  crew.origin && { ...crew, id: crew.origin.release.id };

export function ownOffer(
  file: OwnCrewFile,
  releases: CrewReleases = CREW_RELEASES,
): CrewOffer | null {
  const crew = asItsRelease(file);
  return crew ? crewOffer({ format: file.format, crew }, releases) : null;
}

export interface OwnCrewUpdate {
  file: OwnCrewFile;
  /** The offered version that the creator answered. */
  version: number;
  /** The asked groups in which the creator takes the release's value. */
  take: readonly CrewGroup[];
  releases?: CrewReleases;
}

export function updateOwn({
  file,
  version,
  take,
  releases = CREW_RELEASES,
}: OwnCrewUpdate): CrewUpdateResult | null {
  const offer = ownOffer(file, releases);
  const crew = asItsRelease(file);
  if (!offer || !crew || offer.release.version !== version) return null;
  const merge = (keep: readonly CrewGroup[]) =>
    crewUpdate({
      copy: crew,
      format: file.format,
      origin: offer.origin,
      release: offer.release,
      written: false,
      writing: true,
      keep,
      releases,
    });
  const keep = merge([])
    .asks.map(({ group }) => group)
    .filter((group) => !take.includes(group));
  const update = merge(keep);
  for (const field of ["id", "name", "starts"] as const) {
    takeField(update.result, file.crew, field);
  }
  return update;
}
