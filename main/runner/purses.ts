import type { MissingHalf } from "../../shared/connections.ts";
import { round, upToCents } from "../../shared/money.ts";
import type { JournalEntry, ProviderId, Take } from "../../shared/records.ts";
import { endedAfter } from "../../shared/takes/held.ts";
import { isReservation } from "../../shared/takes/journal.ts";
import { isOnItsWay } from "../../shared/takes/money.ts";
import { PREPAID, type Purse } from "../../shared/takes/purse.ts";

/** Whether prepaid accounts cover a price, and whether the creator is asked before spending without a budget. */

/** A price that an account can't cover with what the desk holds of it since it was read. */
export interface ShortBalance {
  code: "balance_short";
  /** The display name. */
  provider: string;
  left: number;
  held: number;
  estimate: number;
  complete: boolean;
  missing?: MissingHalf;
  readAt: string;
}

/** For a price in whole cents. The slack is for the floating point of the difference. */
export const covers = (purse: Purse, held: number, priceUsd: number): boolean =>
  priceUsd <= purse.usd - held + 1e-9;

export function shortBalance(
  provider: string,
  purse: Purse,
  held: number,
  estimate: number,
): ShortBalance {
  const { usd: left, ...reading } = purse;
  return { code: "balance_short", provider, left, held, estimate, ...reading };
}

export interface PricedOnPurse {
  provider: ProviderId;
  providerName: string;
  purse: Purse | null;
  held: number;
  estimate: number | null | undefined;
}

export function balanceShort(asked: PricedOnPurse): ShortBalance | null {
  const { provider, providerName, purse, held, estimate } = asked;
  if (!PREPAID.includes(provider) || !purse) return null;
  if (typeof estimate !== "number" || !Number.isFinite(estimate)) return null;
  return covers(purse, held, upToCents(estimate))
    ? null
    : shortBalance(providerName, purse, held, estimate);
}

export interface SpendingAsk {
  /** The display name. */
  provider: string;
  /** The provider bills afterwards, or its balance is not known whole. */
  why: "postpaid" | "incomplete";
}

export interface SpendingFacts {
  provider: ProviderId;
  providerName: string;
  purse: Purse | null;
  budget: number | undefined;
  /** The creator answered for this folder already. */
  answered: boolean;
}

export function spendingAsk(facts: SpendingFacts): SpendingAsk | null {
  const { provider, providerName, purse, budget, answered } = facts;
  if (answered || budget !== undefined) return null;
  if (!PREPAID.includes(provider)) return { provider: providerName, why: "postpaid" };
  return purse?.complete ? null : { provider: providerName, why: "incomplete" };
}

/** What a writer run has to answer before it costs anything. */
export function paidRunChecks({
  worst,
  ...facts
}: SpendingFacts & { held: number; worst: number | null | undefined }): {
  short: ShortBalance | null;
  ask: SpendingAsk | null;
} {
  return worst != null && worst > 0
    ? { short: balanceShort({ ...facts, estimate: worst }), ask: spendingAsk(facts) }
    : { short: null, ask: null };
}

/** What the writer's runs cost on a provider since its balance was read. */
export function spentByRunsSince(
  provider: ProviderId,
  journal: readonly JournalEntry[],
  since: string | undefined,
): number {
  const readAt = Date.parse(since ?? "");
  const spent = journal
    .filter((line) => line.provider === provider && Date.parse(line.at) > readAt)
    .filter((line) => !isReservation(line))
    .map(({ costUsd, estimateUsd }) => costUsd ?? estimateUsd ?? 0)
    .filter((usd) => Number.isFinite(usd) && usd > 0);
  return round(spent.reduce((sum, usd) => sum + usd, 0));
}

/* When a balance is read again */

export const BALANCE_EVERY_MS = 10_000;
/** While the creator waits for credit to arrive. */
export const BALANCE_SOON_MS = 2_000;

/** How long to wait before a reading when the window comes back; null for none. Times are in milliseconds. */
export function focusRead(times: {
  now: number;
  readAt: number;
  creditAt: number;
  short: boolean;
}): number | null {
  const since = times.now - times.readAt;
  if (since >= BALANCE_EVERY_MS) return 0;
  return times.creditAt > times.readAt || times.short ? Math.max(0, BALANCE_SOON_MS - since) : null;
}

/** The takes of prepaid providers, in whatever folder, that a balance may not show yet. */
export interface PrepaidLedger {
  note(take: Take): void;
  /** Lets go of those that the reading made at `since` shows. */
  on(provider: ProviderId, since: string | undefined): Take[];
}

export function createPrepaidLedger(prepaid: readonly ProviderId[]): PrepaidLedger {
  const noted = new Map<string, Take>();
  return {
    note(take) {
      if (take.provider && prepaid.includes(take.provider)) noted.set(take.id, take);
    },
    on(provider, since) {
      const readAt = Date.parse(since ?? "");
      const takes = [...noted.values()].filter((take) => take.provider === provider);
      if (Number.isNaN(readAt)) return takes;
      const shown = (take: Take) => !isOnItsWay(take) && !endedAfter(take, readAt);
      for (const take of takes.filter(shown)) noted.delete(take.id);
      return takes.filter((take) => !shown(take));
    },
  };
}
