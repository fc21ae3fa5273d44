import { shownUsd, upToCents } from "../money.ts";
import type { Take } from "../records.ts";

/** What one take cost, may have cost or holds: what its card says. */
export type MoneyCode =
  | { code: "cost"; usd: number; estimated: boolean; overtaken?: true }
  | { code: "held"; usd: number }
  | { code: "not_billed"; by?: "you" }
  | { code: "billed"; usd: number; by: "you" }
  | { code: "may_be_billed"; usd: number };

export const isOnItsWay = (take: Take): boolean =>
  take.status === "submitting" || take.status === "running";

/** The cost that the provider reported. */
export const knownCost = (take: Take): number | undefined =>
  take.costSource === "provider" ? take.costUsd : undefined;

export const costOrEstimate = (take: Take): number => knownCost(take) ?? take.estimateUsd;

/** Money is held on a price until the provider tells the cost. */
export const isHeld = (take: Take): boolean => isOnItsWay(take) && knownCost(take) === undefined;

/** What the creator answered about an uncertain take. */
export const settlementOf = (take: Take): Take["settled"] =>
  take.settledBy === "you" && (take.settled === "billed" || take.settled === "not-billed")
    ? take.settled
    : undefined;

/** What a take counts in spend. Null: nothing. */
export function countedUsd(take: Take): number | null {
  const cost = knownCost(take);
  if (take.status === "failed") return cost !== undefined && cost > 0 ? cost : null;
  if (cost !== undefined) return cost;
  return take.status === "uncertain" && settlementOf(take) === "not-billed"
    ? null
    : take.estimateUsd;
}

export function takeMoney(take: Take): MoneyCode {
  const cost = knownCost(take);
  if (take.status === "failed") {
    return cost !== undefined && cost > 0
      ? { code: "cost", usd: shownUsd(cost), estimated: false }
      : { code: "not_billed" };
  }
  const amount = costOrEstimate(take);
  if (isOnItsWay(take)) return { code: "held", usd: upToCents(amount) };

  const usd = shownUsd(amount);
  const settled = settlementOf(take);
  if (take.status === "succeeded") {
    const paid = { code: "cost", usd, estimated: cost === undefined } as const;
    return settled === "not-billed" ? { ...paid, overtaken: true } : paid;
  }
  if (take.status === "uncertain" && settled === "billed")
    return { code: "billed", usd, by: "you" };
  if (take.status === "uncertain" && settled === "not-billed") {
    return cost === undefined
      ? { code: "not_billed", by: "you" }
      : { code: "cost", usd, estimated: false, overtaken: true };
  }
  return { code: "may_be_billed", usd: Number.isFinite(usd) ? usd : 0 };
}

/** The amount that a take shows in this folder. */
export function shownTakeUsd(take: Take): number {
  if (take.importedFrom || !Number.isFinite(costOrEstimate(take))) return 0;
  const money = takeMoney(take);
  return money.code === "not_billed" ? 0 : money.usd;
}

/** The production that a take's cost belongs to. */
export const acquiredBy = (take: Take): string | undefined =>
  take.importedFrom ? undefined : (take.acquiredFor ?? take.links?.productionId);

/** A take that its provider billed above the price its button showed. */
export function pastItsPrice(take: Take): { billedUsd: number; priceUsd: number } | null {
  const cost = knownCost(take);
  if (cost === undefined || !Number.isFinite(cost) || !Number.isFinite(take.estimateUsd))
    return null;
  if (take.status === "failed" && cost <= 0) return null;
  const priceUsd = upToCents(take.estimateUsd);
  return cost > priceUsd + 1e-9 ? { billedUsd: shownUsd(cost), priceUsd } : null;
}
