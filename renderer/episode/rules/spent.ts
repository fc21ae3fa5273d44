import type { Spend } from "../../../shared/takes/spend.ts";
import { own } from "../../../shared/values.ts";

/** What an episode has cost, as its takes' cards add up. */
export const episodeSpent = (
  { shown, byProduction }: Pick<Spend, "shown" | "byProduction">,
  productionId: string,
): number => own(shown.byProduction, productionId) ?? own(byProduction, productionId) ?? 0;
