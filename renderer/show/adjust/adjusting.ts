import type { Catalog } from "../../../shared/catalog/types.ts";
import {
  adjustedCopy,
  adjustmentOf,
  baselines,
  type ChangedGroup,
  changedGroups,
  checkAdjustment,
  keptChoices,
  type UnfitAdjustment,
} from "../../../shared/crews/adjust.ts";
import { CREW_ROLES, type CrewReleases } from "../../../shared/crews/crews.ts";
import { releaseOf, resetCopy } from "../../../shared/crews/reset.ts";
import { unoffered } from "../../../shared/crews/roles.ts";
import type { CrewAdjustment, IntentOf } from "../../../shared/intents.ts";
import type { Crew, CrewRole, FormatId, ShowModels } from "../../../shared/records.ts";
import { same } from "../../../shared/values.ts";
import { isGoneFromRole } from "./roles.ts";
import {
  type AdjustContext,
  type AdjustTarget,
  adjustTargetCrew,
  contextOf,
  formatOf,
  type Written,
  writtenOf,
} from "./target.ts";

/** What the dialog works out from a target as it was read, and from the creator's changes to it. */

export interface Reading {
  target: AdjustTarget;
  releases: CrewReleases;
  format: FormatId;
  /** The crew before it is adjusted. */
  crew: Crew;
  context: AdjustContext;
  /** The release that it is based on, while there is one. */
  release: Crew | undefined;
  /** Where the crew's writing comes from. */
  base: Crew;
  written: Written;
}

export function readTarget(
  target: AdjustTarget,
  releases: CrewReleases,
  catalog?: Catalog,
): Reading {
  const format = formatOf(target);
  const crew = adjustTargetCrew(target, releases);
  return {
    target,
    releases,
    format,
    crew,
    context: contextOf(target, crew),
    release: releaseOf({ format, crew }, releases),
    base: baselines({ copy: crew, format, releases })("writing"),
    written: writtenOf(target, catalog),
  };
}

/** The show's own choices of models that the creator lets go. */
export type Cleared = IntentOf<"adjustShowCrew">["clear"];

export interface Edits {
  adjustment: CrewAdjustment;
  clear: Cleared;
}

const editsOf = ({ format, releases }: Reading, copy: Crew): Edits => ({
  adjustment: adjustmentOf({ copy, format, releases }),
  clear: [],
});

export const startOf = (reading: Reading): Edits => editsOf(reading, reading.crew);

/** As the crew's release makes it. */
export function backToRelease(reading: Reading): Edits {
  const { crew, format, releases } = reading;
  return editsOf(reading, resetCopy({ format, crew }, releases) ?? crew);
}

export interface Adjusted {
  crew: Crew;
  /** The groups in which it differs from its release. */
  yours: ReadonlySet<ChangedGroup>;
  /** The show's own choices of models that stay. */
  kept: ShowModels;
  isChanged: boolean;
  refusal: UnfitAdjustment | undefined;
  /** The first role whose model can no longer be had. */
  unavailable: CrewRole | undefined;
}

export function adjust(reading: Reading, edits: Edits, catalog: Catalog | undefined): Adjusted {
  const { target, crew: copy, format, releases, context } = reading;
  const { adjustment, clear } = edits;
  const crew = adjustedCopy({ copy, format, adjustment, releases });
  const unfit = checkAdjustment({ catalog, show: context, copy, adjustment, clear });
  const isNew = target.kind === "new" && catalog;
  return {
    crew,
    yours: new Set(changedGroups({ copy: crew, format, releases })),
    kept: keptChoices(context, clear),
    isChanged: !same(edits, startOf(reading)),
    refusal: unfit ?? (isNew ? unoffered(catalog, context, crew) : undefined),
    unavailable: CREW_ROLES.find((role) => {
      const key = adjustment.models[role];
      return key && isGoneFromRole(catalog, role, key);
    }),
  };
}
