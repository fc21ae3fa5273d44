import type { FolderState } from "../../shared/folder.ts";
import type { Spend } from "../../shared/takes/spend.ts";
import { type CeilingAsk, pastCeiling } from "../runner/ceilings.ts";
import { paidRunChecks, type ShortBalance, type SpendingAsk } from "../runner/purses.ts";
import { amountText } from "../strings/amounts.ts";
import { tm } from "../strings/lookup.ts";
import type { Balances } from "./money/balances.ts";
import type { RunPlan } from "./types.ts";

/** What a run's account and its episode say to its price. */

/** A run that costs nothing is held back by neither. */
export function agentMoney(
  { factsOn, readingRefused }: Pick<Balances, "factsOn" | "readingRefused">,
  { target, worst, state }: RunPlan,
): { short: ShortBalance | null; ask: SpendingAsk | null } {
  const checks = paidRunChecks({ ...factsOn(target.provider, state.file), worst });
  if (checks.short) readingRefused(checks.short.readAt);
  return checks;
}

/** Fails, in the creator's words, when an episode would pass its ceiling. */
export function episodeCeiling(
  { productions, spend }: Pick<FolderState, "productions"> & { spend: Pick<Spend, "byProduction"> },
  asks: readonly CeilingAsk[],
): void {
  const past = pastCeiling(productions, spend.byProduction, asks);
  if (!past) return;
  const { episode: n = 1, brief } = productions.find(({ id }) => id === past.productionId) ?? {};
  const ceiling = amountText(past.ceiling);
  throw new Error(
    brief?.format === "film"
      ? tm("errors.filmCeiling", { ceiling })
      : tm("errors.episodeCeiling", { n, ceiling }),
  );
}
