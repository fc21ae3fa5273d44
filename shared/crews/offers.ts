import type { Crew, CrewOrigin } from "../records.ts";
import { copy, isRecord } from "../values.ts";
import { CREW_RELEASES, CREW_SCHEMA, type CrewReleases, releasesOf } from "./crews.ts";
import { crewHash } from "./hashes.ts";
import { type Crewed, crewOf } from "./reading.ts";

/** Where a crew copy comes from, and the newer release that it is offered. */

export interface CrewOffer {
  release: Crew;
  origin: CrewOrigin;
  /** The copy was made from an earlier build of the very version that is offered. */
  earlier: boolean;
}

/** The copy's origin; a copy from before origins were kept, or that lost its own, is recognised by what it makes. */
export function originOf(
  { format, crew }: Crewed,
  releases: CrewReleases = CREW_RELEASES,
): CrewOrigin | undefined {
  if (!crew) return undefined;
  if (isRecord(crew.origin?.release)) return crew.origin;
  const listed = releasesOf(releases, crew.id);
  if (!listed) return undefined;
  const hash = crewHash(crew, format);
  const release = listed.find((one) => crewHash(one, format) === hash);
  return { release: { id: crew.id, version: release?.version ?? crew.version, hash } };
}

export function crewOffer(show: Crewed, releases: CrewReleases = CREW_RELEASES): CrewOffer | null {
  const { crew, format } = show;
  if (!crew || typeof crew.id !== "string" || !isRecord(crew.models)) return null;
  if (crewOf(show).schema < CREW_SCHEMA) return null;
  const origin = originOf(show, releases);
  const release = releasesOf(releases, crew.id)?.at(-1);
  if (!origin || !release || release.version < origin.release.version) return null;
  const earlier = release.version === origin.release.version;
  if (earlier && crewHash(release, format) === origin.release.hash) return null;
  if (origin.declined !== undefined && release.version <= origin.declined) return null;
  return { release, origin, earlier };
}

/** The show's copy with a release set aside: nothing is offered until a newer one. */
export function declined(
  show: Crewed,
  version: number,
  releases: CrewReleases = CREW_RELEASES,
): Crew | undefined {
  const origin = originOf(show, releases);
  return (
    show.crew && origin && { ...copy(show.crew), origin: { ...copy(origin), declined: version } }
  );
}

/** The table with one release more of each crew, to try updates on a development build. */
export const withTestReleases = (releases: CrewReleases): CrewReleases =>
  Object.fromEntries(
    Object.entries(releases).map(([id, listed]) => {
      const newest = listed.at(-1);
      return [id, newest ? [...listed, testRelease(newest)] : listed];
    }),
  );

function testRelease(newest: Crew): Crew {
  const wan = "openrouter:alibaba/wan-3.0";
  const wides = newest.models.wides === wan ? "openrouter:minimax/hailuo-3" : wan;
  return {
    ...copy(newest),
    version: newest.version + 1,
    models: { ...newest.models, wides },
    averageShotSec: (newest.averageShotSec ?? 4) + 0.5,
  };
}
