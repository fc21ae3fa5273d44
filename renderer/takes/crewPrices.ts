import { useMemo } from "react";
import type { Catalog } from "../../shared/catalog/types.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import type { ClipResolution, FormatId, ShowModels } from "../../shared/records.ts";
import { type TypicalAsk, typicalEpisodeCosts } from "./typical.ts";

/** What a crew's typical episode costs, as its card says. */

export interface CrewPrice {
  episodeUsd: number;
  withRetakesUsd: number;
  /** The look, the cast and the places, drawn once for a show. */
  castUsd: number;
}

/** Nothing when a take of the episode has no readable price. */
export function crewPrice(ask: TypicalAsk): CrewPrice | undefined {
  const { episode, retakes, prep } = typicalEpisodeCosts(ask);
  if (episode === null || retakes === null || prep === null) return undefined;
  return { episodeUsd: episode - retakes, withRetakesUsd: episode, castUsd: prep };
}

/** Of a crew as a new show takes it; of the format's first one without an id. */
const releasedPrice = (
  catalog: Catalog | undefined,
  format: FormatId,
  crewId?: string,
  targetSec?: number,
  resolution?: ClipResolution,
  models?: ShowModels,
): CrewPrice | undefined =>
  catalog &&
  crewPrice({ catalog, format, crew: newShowCrew(format, crewId), targetSec, resolution, models });

export function useCrewPrices(
  catalog: Catalog | undefined,
  format: FormatId,
  crewIds: readonly string[],
  targetSec: number,
  resolution?: ClipResolution,
  models?: ShowModels,
): ReadonlyMap<string, CrewPrice | undefined> {
  // The same ids may come in a new list with every draw.
  const ids = crewIds.join(" ");
  return useMemo(
    () =>
      new Map(
        ids
          .split(" ")
          .map(
            (id) =>
              [id, releasedPrice(catalog, format, id, targetSec, resolution, models)] as const,
          ),
      ),
    [catalog, format, ids, targetSec, resolution, models],
  );
}

/** What the welcome screen says of a first episode. */
export const typicalVerticalPrice = (catalog: Catalog | undefined): number | undefined =>
  releasedPrice(catalog, "vertical")?.withRetakesUsd;
