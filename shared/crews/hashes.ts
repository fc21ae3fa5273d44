import { canonical, twoWay } from "../fingerprint.ts";
import type { CrewRead } from "../intents.ts";
import type { Crew, FormatId, Production, Show } from "../records.ts";
import { same } from "../values.ts";
import { CREW_CRAFT, CREW_ROLES } from "./crews.ts";
import { crewOf } from "./reading.ts";

/**
 * Fingerprints of crews: sixteen hex digits each. Those of a crew's content never depend on its id, name,
 * version, origin or style note, so that two crews which make the same thing have the same print.
 */

/** The crew's writing, as one text. */
export function crewWriting(crew: Crew, format: FormatId): string {
  const reading = crewOf({ format, crew });
  return canonical(
    Object.fromEntries(
      (["schema", ...CREW_CRAFT] as const).map((field) => [field, reading[field]]),
    ),
  );
}

/** What the crew makes a show with. */
function madeWith(crew: Crew, format: FormatId) {
  const { models, sound } = crewOf({ format, crew });
  return {
    format,
    models: Object.fromEntries(CREW_ROLES.map((role) => [role, models[role]])),
    sound,
    writing: crewWriting(crew, format),
  };
}

/** What the crew makes, and what a new show starts with. */
export function crewHash(crew: Crew, format: FormatId): string {
  const { targetSec, style, resolution } = crew.starts ?? {};
  return twoWay(
    canonical({
      ...madeWith(crew, format),
      starts: crew.starts ? { targetSec, style, resolution } : undefined,
    }),
  );
}

export const makesHash = (crew: Crew, format: FormatId): string =>
  twoWay(canonical(madeWith(crew, format)));

export const writingHash = (crew: Crew, format: FormatId): string =>
  twoWay(crewWriting(crew, format));

/** Everything that a show's writing depends on: any change to its crew copy changes it. */
export const crewStamp = ({
  crew,
  models,
  format,
  targetSec,
  resolution,
}: Pick<Show, "crew" | "models" | "format" | "targetSec" | "resolution">): string =>
  twoWay(canonical({ crew: crew ?? null, models: models ?? null, format, targetSec, resolution }));

/** What a change of the crew is decided on. */
export const crewReadOf = (show: Show, productions: readonly Production[]): CrewRead => ({
  expect: crewStamp(show),
  from: productions.length + 1,
});

/** Whether the show and its episodes are still as the creator had read them. */
export const isAsRead = (
  { expect, from }: CrewRead,
  show: Show,
  productions: readonly Production[],
): boolean => same(crewReadOf(show, productions), { expect, from });
