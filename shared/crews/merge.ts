import type { CrewGroup } from "../intents.ts";
import type { Crew, CrewModels, CrewOrigin, FormatId } from "../records.ts";
import { copy } from "../values.ts";
import { CREW_CRAFT, CREW_GROUPS, CREW_RELEASES, type CrewReleases, releasesOf } from "./crews.ts";
import { crewHash, crewWriting, writingHash } from "./hashes.ts";

/**
 * Lays a newer release on a crew copy, group by group. What only the creator changed stays, what only the
 * release changed is taken, and where both did the creator is asked.
 */

export interface CrewUpdate {
  copy: Crew;
  format: FormatId;
  origin: CrewOrigin;
  release: Crew;
  /** Whether the show has written episodes. */
  written: boolean;
  /** Whether the creator takes the release's writing although episodes are written. */
  writing: boolean;
  /** The asked groups in which the creator keeps their own value. */
  keep: readonly CrewGroup[];
  releases?: CrewReleases;
}

export interface CrewUpdateResult {
  release: Crew;
  /** The writing is no choice of its own: nothing is written yet, or the schema changes. */
  whole: boolean;
  moves: { group: CrewGroup; from: string; to: string }[];
  asks: { group: CrewGroup; yours: string; theirs: string }[];
  writingOffered: boolean;
  /** The creator's own writing gave way to a new schema. */
  writingReplaced: boolean;
  result: Crew;
}

// biome-ignore lint/suspicious/noShadowRestrictedNames: imported by name, never mistaken for the global
export function valueOf(crew: Crew, group: CrewGroup, format: FormatId): string {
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
export function takeField<Field extends keyof Crew>(
  target: Partial<Pick<Crew, Field>>,
  source: Crew,
  field: Field,
): void {
  if (source[field] === undefined) delete target[field];
  else target[field] = copy(source[field]);
}

/** Lays one group of the release on the target, which changes. */
export function take(target: Crew, release: Crew, group: CrewGroup): void {
  if (group === "sound") {
    target.sound = release.sound;
  } else if (group === "writing") {
    for (const field of ["schema", ...CREW_CRAFT] as const) takeField(target, release, field);
  } else {
    const models: Partial<CrewModels> = target.models;
    const model = release.models[group];
    if (model) models[group] = model;
    else delete models[group];
  }
}

export function crewUpdate(update: CrewUpdate): CrewUpdateResult {
  const { copy: yourCopy, format, origin, release, keep, releases = CREW_RELEASES } = update;
  const schemaMoves = (release.schema ?? 1) !== (yourCopy.schema ?? 1);
  const whole = !update.written || schemaMoves;
  const result = copy(yourCopy);
  const moves: CrewUpdateResult["moves"] = [];
  const asks: CrewUpdateResult["asks"] = [];
  let writingOffered = false;
  let writingReplaced = false;
  let writingStays = false;

  for (const group of CREW_GROUPS) {
    const yours = valueOf(yourCopy, group, format);
    const theirs = valueOf(release, group, format);
    if (yours === theirs) continue;
    const base = valueOf(baseOf(yourCopy, origin, group, format, releases), group, format);
    const youChanged = yours !== base;
    const theyChanged = theirs !== base;
    const isWriting = group === "writing";

    let stays = false;
    if (isWriting && schemaMoves) {
      writingReplaced = youChanged;
    } else {
      if (isWriting && !whole) writingOffered = theyChanged;
      const untaken = isWriting && !whole && !update.writing;
      if (!untaken && youChanged && theyChanged) asks.push({ group, yours, theirs });
      stays = untaken || (youChanged && (!theyChanged || keep.includes(group)));
    }
    if (stays) {
      writingStays ||= isWriting;
      continue;
    }
    take(result, release, group);
    moves.push(isWriting ? { group, from: "", to: "" } : { group, from: yours, to: theirs });
  }

  result.version = release.version;
  takeField(result, release, "starts");
  result.origin = {
    release: { id: release.id, version: release.version, hash: crewHash(release, format) },
  };
  if (writingStays && crewWriting(result, format) !== crewWriting(release, format)) {
    const base = baseOf(yourCopy, origin, "writing", format, releases);
    result.origin.writing = { version: base.version, hash: writingHash(base, format) };
  }
  return { release, whole, moves, asks, writingOffered, writingReplaced, result };
}
