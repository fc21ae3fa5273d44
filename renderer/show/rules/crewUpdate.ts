import type { CrewReleases } from "../../../shared/crews/crews.ts";
import { crewHash } from "../../../shared/crews/hashes.ts";
import { type CrewUpdateResult, crewUpdate } from "../../../shared/crews/merge.ts";
import { type CrewOffer, crewOffer } from "../../../shared/crews/offers.ts";
import type { FolderState } from "../../../shared/folder.ts";
import type { CrewGroup } from "../../../shared/intents.ts";
import type { Crew, Show } from "../../../shared/records.ts";
import { isWellFormed } from "../../ui/crews.ts";

/** What a newer release of its crew would change in a show. */

export interface ShowOffer extends CrewOffer {
  /** The show's own. */
  copy: Crew;
}

/** A copy that was damaged by hand is offered nothing. */
export function offerOf(show: Show, releases: CrewReleases): ShowOffer | undefined {
  const { crew: copy } = show;
  const offer = copy && isWellFormed(copy) && crewOffer(show, releases);
  return offer ? { ...offer, copy } : undefined;
}

/** What the creator's answer rests on. */
export interface OfferBasis {
  /** Whether there are episodes, also one that does not read. */
  written: boolean;
  crew: string;
}

export const offerBasis = (
  { format, crew }: Show,
  { productions, problems }: Pick<FolderState, "productions" | "problems">,
): OfferBasis => ({
  written: productions.length > 0 || problems.some(({ file }) => file.startsWith("productions/")),
  crew: crew ? crewHash(crew, format) : "",
});

export interface OfferAnswer {
  written: boolean;
  /** Whether the new writing is taken although episodes are written. */
  writing: boolean;
  /** The groups in which the creator gives up their own value. */
  theirs: readonly CrewGroup[];
}

export interface OfferedUpdate extends CrewUpdateResult {
  /** The groups in which the creator's value stays. */
  keep: CrewGroup[];
}

export function updateWith(
  { format }: Show,
  { copy, origin, release }: ShowOffer,
  { written, writing, theirs }: OfferAnswer,
  releases: CrewReleases,
): OfferedUpdate {
  const merge = (keep: readonly CrewGroup[]) =>
    crewUpdate({ copy, format, origin, release, written, writing, keep, releases });
  const asked = merge([]).asks.map(({ group }) => group);
  const keep = asked.filter((group) => !theirs.includes(group));
  return { ...merge(keep), keep };
}
