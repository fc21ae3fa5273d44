import type { Crew, FormatId } from "../records.ts";
import { releasedCopy } from "./copies.ts";
import { CREW_RELEASES, CREW_SCHEMA, type CrewReleases, releasesOf } from "./crews.ts";
import { baseOf, layGroup } from "./groups.ts";
import { originOf } from "./offers.ts";
import { isOwnCrew } from "./ownFile.ts";
import { type Crewed, crewOf } from "./reading.ts";

/** The release that a show's crew copy was made from: whether it can be adjusted, and how it goes back to it. */

/** The show's copy with its origin, found where the copy is from before origins were kept. */
export function stamped(show: Crewed, releases: CrewReleases = CREW_RELEASES): Crew | undefined {
  const origin = originOf(show, releases);
  return show.crew && origin ? { ...show.crew, origin } : show.crew;
}

/** The release that the copy was made from, while it is listed unchanged. */
function madeFrom(crew: Crew, format: FormatId, releases: CrewReleases): Crew | undefined {
  const release = crew.origin && baseOf(crew, crew.origin, "sound", format, releases);
  return release === crew ? undefined : release;
}

export function adjustable(show: Crewed, releases: CrewReleases = CREW_RELEASES): boolean {
  const { format } = show;
  const crew = stamped(show, releases);
  if (!crew || crewOf({ format, crew }).schema < CREW_SCHEMA) return false;
  return isOwnCrew(crew.id) || madeFrom(crew, format, releases) !== undefined;
}

export function releaseOf(show: Crewed, releases: CrewReleases = CREW_RELEASES): Crew | undefined {
  const crew = stamped(show, releases);
  if (!crew?.origin) return undefined;
  const listed = releasesOf(releases, crew.origin.release.id);
  return madeFrom(crew, show.format, releases) ?? listed?.at(-1);
}

/** The copy as its release makes it, with the writing that was kept and the version that was set aside. */
export function resetCopy(show: Crewed, releases: CrewReleases = CREW_RELEASES): Crew | undefined {
  const { format } = show;
  const crew = stamped(show, releases);
  const release = releaseOf(show, releases);
  if (!crew?.origin || !release) return undefined;

  const { writing, declined } = crew.origin;
  const next = releasedCopy(release, format);
  const kept = baseOf(crew, crew.origin, "writing", format, releases);
  if (writing && kept !== crew) {
    layGroup(next, kept, "writing");
    if (next.origin) next.origin.writing = writing;
  }
  if (next.origin && declined !== undefined) next.origin.declined = declined;
  return next;
}
