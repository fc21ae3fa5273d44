import type { Take, TakeOutput } from "../../shared/records.ts";
import { knownCost } from "../../shared/takes/money.ts";
import { BeforeSend, KnownUncertain, TaskEnded, Uncertain } from "../providers/failures.ts";
import { costOf } from "../providers/fields.ts";

/** How a take ends, and what its record then says that it cost. */

export const asError = (thrown: unknown): Error =>
  thrown instanceof Error ? thrown : new Error(String(thrown));

/** A service's word is taken only for an amount: a record with another cost does not read, and stops all spending. */
export const reportedUsd = (cost: number | undefined): number | undefined => costOf({ cost });

/** A take that waits for its turn: nothing of it has left the Mac. */
export const isUnsent = ({ status, phase }: Take): boolean =>
  status === "submitting" && phase === "queued";

type Paid = Pick<Take, "costUsd" | "costSource">;

const paid = (costUsd: number | undefined): Paid => ({
  costUsd,
  costSource: costUsd === undefined ? undefined : "provider",
});

/** A take that the provider made, or may have made, costs its price until the provider says otherwise. */
const paidOrPriced = (take: Take, reported?: number): Paid => {
  const cost = reported ?? knownCost(take);
  return cost === undefined ? { costUsd: take.estimateUsd, costSource: "estimate" } : paid(cost);
};

/** What the provider reported with a failure. A job that ended without output owes nothing when it says 0. */
function costIn(failure: Error): number | undefined {
  const cost = costOf(failure);
  return failure instanceof TaskEnded && cost === 0 ? undefined : cost;
}

/** The take with what its provider reported. Without an amount, as it was. */
export function withCost(take: Take, reported: number | undefined): Take {
  const cost = reportedUsd(reported);
  return cost === undefined ? take : { ...take, ...paid(cost) };
}

export const landed = (
  take: Take,
  output: TakeOutput,
  cost: number | undefined,
  finishedAt: string,
): Take => ({
  ...take,
  ...paidOrPriced(take, reportedUsd(cost)),
  status: "succeeded",
  output,
  finishedAt,
  phase: undefined,
  error: undefined,
  errorCode: undefined,
});

/** The failure's class alone says whether the take may have been billed. */
export function ended(take: Take, failure: Error, finishedAt: string): Take {
  const mayBeBilled = failure instanceof Uncertain;
  const known = failure instanceof KnownUncertain || failure instanceof BeforeSend;
  const cost = costIn(failure);
  return {
    ...take,
    ...(mayBeBilled ? paidOrPriced(take, cost) : paid(cost ?? knownCost(take))),
    status: mayBeBilled ? "uncertain" : "failed",
    error: failure.message,
    errorCode: known ? failure.code : undefined,
    finishedAt,
    phase: undefined,
  };
}

/** A later answer about a take that was uncertain. It is told once, however often it comes. */
export function later(error: string, message: string): string {
  const told = error.trim();
  const addition = `Later: ${message}`;
  return told.endsWith(addition) ? told : `${told} ${addition}`.trim();
}

/** The provider's answer about a take that was uncertain before: nothing takes back that it may have been billed. */
export const answeredLater = (take: Take, failure: Error): Take => ({
  ...withCost(take, costIn(failure)),
  error: later(take.error ?? "", failure.message),
  phase: undefined,
});
