import { readablePrice } from "../../shared/price.ts";
import type { Take, TakeOutput } from "../../shared/records.ts";
import { knownCost } from "../../shared/takes/money.ts";
import {
  BeforeSend,
  KnownUncertain,
  Refusal,
  Reported,
  TaskEnded,
  Uncertain,
} from "../providers/failures.ts";

/**
 * How a take ends, and what its record then says that it cost. A service's word is taken only for an amount: a record
 * with another cost does not read, and stops all spending.
 */

export const asError = (thrown: unknown): Error =>
  thrown instanceof Error ? thrown : new Error(String(thrown));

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
export function costIn(failure: Error): number | undefined {
  if (failure instanceof Uncertain) return readablePrice(failure.cost);
  return failure instanceof TaskEnded ? readablePrice(failure.cost) || undefined : undefined;
}

const saidBy = (failure: Error): Pick<Take, "said"> =>
  failure instanceof Reported && failure.said !== undefined ? { said: failure.said } : {};

/** What the desk itself knows of a failure. A file that came in place of the take stays, whatever is told later. */
function knownOf(failure: Error): Pick<Take, "errorCode" | "cameInstead"> {
  if (failure instanceof BeforeSend) return { errorCode: failure.code };
  if (failure instanceof Refusal) return { errorCode: failure.reason };
  if (!(failure instanceof KnownUncertain)) return { errorCode: undefined };
  const { code: errorCode, cameInstead } = failure;
  return { errorCode, ...(cameInstead !== undefined && { cameInstead }) };
}

/** The take with what its provider reported. Without an amount, as it was. */
export function withCost(take: Take, reported: number | undefined): Take {
  const cost = readablePrice(reported);
  return cost === undefined ? take : { ...take, ...paid(cost) };
}

export const landed = (
  take: Take,
  output: TakeOutput,
  cost: number | undefined,
  finishedAt: string,
): Take => ({
  ...take,
  ...paidOrPriced(take, readablePrice(cost)),
  status: "succeeded",
  output,
  finishedAt,
  phase: undefined,
  cameInstead: undefined,
  said: undefined,
  error: undefined,
  errorCode: undefined,
});

/** The failure's class alone says whether the take may have been billed. */
export function ended(take: Take, failure: Error, finishedAt: string): Take {
  const mayBeBilled = failure instanceof Uncertain;
  const cost = costIn(failure);
  return {
    ...take,
    ...(mayBeBilled ? paidOrPriced(take, cost) : paid(cost ?? knownCost(take))),
    status: mayBeBilled ? "uncertain" : "failed",
    error: failure.message,
    ...saidBy(failure),
    ...knownOf(failure),
    finishedAt,
    phase: undefined,
  };
}

/** Without what differs each time that a service says the same: the request's id, a time, a count. */
const withoutNumbers = (words: string): string =>
  words.replace(/[\w-]+/g, (word) => (/\d/.test(word) ? "" : word));

/** A later answer about a take that was uncertain. It is told once, however often it comes. */
function later(error: string, message: string): string {
  const news = message.trim();
  const isTold = withoutNumbers(error).includes(withoutNumbers(news));
  return isTold ? error : `${error.trim()} Later: ${news}`.trim();
}

/** The provider's answer about a take that was uncertain before: nothing takes back that it may have been billed. */
export function answeredLater(take: Take, failure: Error): Take {
  const { error: before = "" } = take;
  const error = later(before, failure.message);
  return {
    ...withCost(take, costIn(failure)),
    ...(error !== before && saidBy(failure)),
    ...knownOf(failure),
    error,
    phase: undefined,
  };
}
