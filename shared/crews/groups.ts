import type { CrewGroup } from "../intents.ts";
import type { Crew, CrewModels, CrewOrigin, FormatId } from "../records.ts";
import { copy } from "../values.ts";
import { CREW_CRAFT, CREW_RELEASES, type CrewReleases, releasesOf } from "./crews.ts";
import { crewHash, crewWriting, writingHash } from "./hashes.ts";

/** The groups in which crews are compared: each role's model, the sound, and the writing as a whole. */

export function groupValue(crew: Crew, group: CrewGroup, format: FormatId): string {
  if (group === "sound") return crew.sound ? "on" : "off";
  if (group === "writing") return crewWriting(crew, format);
  return crew.models[group] ?? "";
}

/** The crew that the creator's changes to a group count from: the copy itself when its release is gone. */
export function baseOf(
  crew: Crew,
  origin: CrewOrigin,
  group: CrewGroup,
  format: FormatId,
  releases: CrewReleases = CREW_RELEASES,
): Crew {
  const { release, writing } = origin;
  const kept = group === "writing" ? writing : undefined;
  const { version, hash } = kept ?? release;
  const print = kept ? writingHash : crewHash;
  const listed = releasesOf(releases, release.id)?.find((one) => one.version === version);
  return listed && print(listed, format) === hash ? listed : crew;
}

/** Gives the target the source's value of a field, or none when the source has none. */
export function layField<Field extends keyof Crew>(
  target: Partial<Pick<Crew, Field>>,
  source: Crew,
  field: Field,
): void {
  if (source[field] === undefined) delete target[field];
  else target[field] = copy(source[field]);
}

/** Gives the target the source's value of a group. */
export function layGroup(target: Crew, source: Crew, group: CrewGroup): void {
  if (group === "sound") {
    target.sound = source.sound;
  } else if (group === "writing") {
    for (const field of ["schema", ...CREW_CRAFT] as const) layField(target, source, field);
  } else {
    const models: Partial<CrewModels> = target.models;
    const model = source.models[group];
    if (model) models[group] = model;
    else delete models[group];
  }
}
