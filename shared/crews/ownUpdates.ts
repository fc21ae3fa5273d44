import type { CrewGroup } from "../intents.ts";
import type { Crew } from "../records.ts";
import { CREW_RELEASES, type CrewReleases } from "./crews.ts";
import { layField } from "./groups.ts";
import { type CrewUpdateResult, crewUpdate } from "./merge.ts";
import { type CrewOffer, crewOffer } from "./offers.ts";
import type { OwnCrewFile } from "./ownFile.ts";

/** A newer release of the crew that one of the creator's own is based on. */

/** The crew under the id of the release that it is based on: so it can be compared and updated like a show's. */
const asItsRelease = ({ crew }: OwnCrewFile): Crew | undefined =>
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
    layField(update.result, file.crew, field);
  }
  return update;
}
