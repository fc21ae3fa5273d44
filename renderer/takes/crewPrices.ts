import { useMemo } from "react";
import type { Catalog } from "../../shared/catalog/types.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { FORMAT_CREWS } from "../../shared/crews/crews.ts";
import type { OwnCrewFile } from "../../shared/crews/ownFile.ts";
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

type Priced = Omit<TypicalAsk, "catalog" | "crew"> & { catalog: Catalog | undefined };

/** Of each of Mivo's crews for the format, and of the creator's own, by their ids. */
export function useCrewPrices(
  { catalog, format, targetSec, resolution, models }: Priced,
  own: readonly OwnCrewFile[],
): ReadonlyMap<string, CrewPrice | undefined> {
  return useMemo(() => {
    const released = FORMAT_CREWS[format].map(({ id }) => newShowCrew(format, id));
    const crews = [...released, ...own.map(({ crew }) => crew)];
    return new Map(
      crews.map((crew) => [
        crew.id,
        catalog && crewPrice({ catalog, format, crew, targetSec, resolution, models }),
      ]),
    );
  }, [catalog, format, targetSec, resolution, models, own]);
}

/** What the welcome screen says of a first episode. */
export const typicalVerticalPrice = (catalog: Catalog | undefined): number | undefined =>
  catalog &&
  crewPrice({ catalog, format: "vertical", crew: newShowCrew("vertical") })?.withRetakesUsd;
