/*
 * Prices a typical episode for the crew as read, for the crew as adjusted, and for one role tried
 * with a different model. All three go through `costsOf`, which gives null while there is no
 * catalog. Length and resolution come from the reading's context, so the results differ only by
 * crew and by the show's own choices.
 */
import { useMemo } from "react";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { adjustedCopy, keptChoices } from "../../../shared/crews/adjust.ts";
import type { Crew, CrewRole, ShowModels } from "../../../shared/records.ts";
import { type TypicalCosts, typicalEpisodeCosts } from "../../takes/typical.ts";
import type { Adjusted, Edits, Reading } from "./adjusting.ts";
import { kindOfRole, type RoleCost, roleCost } from "./roles.ts";

/** What an episode costs: with the crew as it is, as it is adjusted, and with another model in one role. */

function costsOf(
  { format, context }: Reading,
  catalog: Catalog | undefined,
  crew: Crew,
  models: ShowModels | undefined,
): TypicalCosts | null {
  const { targetSec, resolution } = context;
  return catalog
    ? typicalEpisodeCosts({ format, catalog, crew, targetSec, resolution, models })
    : null;
}

/**
 * Both results are remembered by the identity of their inputs. A caller that builds a new
 * `reading`, `crew` or `kept` on every render gets right figures but recalculates each time.
 */
export const useCosts = (
  reading: Reading,
  { crew, kept }: Adjusted,
  catalog: Catalog | undefined,
): Record<"now" | "adjusted", TypicalCosts | null> => ({
  now: useMemo(
    () => costsOf(reading, catalog, reading.crew, reading.context.models),
    [reading, catalog],
  ),
  adjusted: useMemo(() => costsOf(reading, catalog, crew, kept), [reading, catalog, crew, kept]),
});

/** Also where a choice of the show's hides the role now. */
export function costWith(
  reading: Reading,
  { adjustment, clear }: Edits,
  catalog: Catalog | undefined,
  role: CrewRole,
  model: string,
): RoleCost | null {
  const { crew: copy, format, releases, context } = reading;
  // A copy with one role replaced, so trying a price leaves the edits as they are.
  const models = { ...adjustment.models, [role]: model };
  const crew = adjustedCopy({ copy, format, releases, adjustment: { ...adjustment, models } });
  // The show's own choice of this role's kind is let go for the calculation as well. Otherwise it
  // would stand in for the model being tried, and each candidate would get the same price.
  const kept = keptChoices(context, [...clear, kindOfRole(role)]);
  return roleCost(costsOf(reading, catalog, crew, kept), role);
}
