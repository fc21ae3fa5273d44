import type { CrewGroup } from "../intents.ts";
import type { Crew, CrewOrigin, FormatId } from "../records.ts";
import { copy } from "../values.ts";
import { CREW_GROUPS, CREW_RELEASES, type CrewReleases } from "./crews.ts";
import { baseOf, groupValue, layField, layGroup } from "./groups.ts";
import { crewHash, writingHash } from "./hashes.ts";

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

export function crewUpdate(update: CrewUpdate): CrewUpdateResult {
  const { copy: yourCopy, format, origin, release, written, keep } = update;
  const { releases = CREW_RELEASES } = update;
  const schemaMoves = (release.schema ?? 1) !== (yourCopy.schema ?? 1);
  const whole = !written || schemaMoves;

  const compared = (group: CrewGroup) => {
    const yours = groupValue(yourCopy, group, format);
    const theirs = groupValue(release, group, format);
    const base = baseOf(yourCopy, origin, group, format, releases);
    const from = groupValue(base, group, format);
    return { base, yours, theirs, youChanged: yours !== from, theyChanged: theirs !== from };
  };
  // A new schema brings its writing whatever the creator changed.
  const isReplaced = (group: CrewGroup) => group === "writing" && schemaMoves;
  // Under written episodes the writing moves only where the creator asks for it.
  const isLeft = (group: CrewGroup) => group === "writing" && !whole && !update.writing;

  const result = copy(yourCopy);
  const moves: CrewUpdateResult["moves"] = [];
  const asks: CrewUpdateResult["asks"] = [];
  for (const group of CREW_GROUPS) {
    const { yours, theirs, youChanged, theyChanged } = compared(group);
    if (yours === theirs || isLeft(group)) continue;
    if (youChanged && !isReplaced(group)) {
      if (theyChanged) asks.push({ group, yours, theirs });
      if (!theyChanged || keep.includes(group)) continue;
    }
    layGroup(result, release, group);
    const [from, to] = group === "writing" ? ["", ""] : [yours, theirs];
    moves.push({ group, from, to });
  }

  result.version = release.version;
  layField(result, release, "starts");
  const writing = compared("writing");
  const { base } = writing;
  const staysYours = groupValue(result, "writing", format) !== writing.theirs;
  result.origin = {
    release: { id: release.id, version: release.version, hash: crewHash(release, format) },
    ...(staysYours && { writing: { version: base.version, hash: writingHash(base, format) } }),
  };
  return {
    release,
    whole,
    moves,
    asks,
    writingOffered: !whole && writing.yours !== writing.theirs && writing.theyChanged,
    writingReplaced: schemaMoves && writing.youChanged,
    result,
  };
}
