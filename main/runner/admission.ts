import type { TakeReason } from "../../shared/catalog/takeSentences.ts";
import { upToCents } from "../../shared/money.ts";
import { readablePrice } from "../../shared/price.ts";
import type { ProviderId } from "../../shared/records.ts";
import { PREPAID, type Purse } from "../../shared/takes/purse.ts";
import type { MissingReferences } from "../store/missingReferences.ts";
import { passesBudget } from "./budget.ts";
import { covers, type ShortBalance, type SpendingAsk, shortBalance } from "./purses.ts";

/** Whether a batch of takes may go. It goes whole or not at all. */

/** The most takes of a batch in a folder without a show. */
export const BATCH_MAX = 3;

export type QuoteReason = TakeReason | MissingReferences | ShortBalance;

/** What a take's quote says of its price, and of what holds it back. */
export interface Quote {
  usd: number | null;
  blocked?: string;
  reason?: QuoteReason;
  ask?: SpendingAsk;
}

export interface BatchTake {
  /** The model's label. */
  model: string;
  provider: ProviderId;
  providerName: string;
  quote: Quote;
  /** The price that the button showed. */
  shown: number | undefined;
}

export type BatchRefusal =
  | { code: "take"; index: number; model: string; blocked: string; reason?: QuoteReason }
  | { code: "price"; index: number; model: string; usd: number }
  | { code: "ask"; ask: SpendingAsk }
  | {
      code: "budget";
      reason: {
        code: "over_budget";
        spent: number;
        budget: number;
        estimate: number;
        takes: number;
      };
    }
  | { code: "balance"; reason: BatchShort };

/** How many takes of the batch the provider would make. */
export type BatchShort = ShortBalance & { takes: number };

/** What the accounts can spend, and what the desk holds of them since they were read. */
interface Accounts {
  purse(provider: ProviderId): Purse | null;
  held(provider: ProviderId, since: string): number;
}

interface QuotedBatch {
  /** Null when a take has no price. */
  exact: number | null;
  /** The first take that can't go. */
  blocked: number | null;
}

function quoteMany(quotes: readonly Pick<Quote, "usd" | "blocked">[]): QuotedBatch {
  const prices = quotes.map(({ usd }) => readablePrice(usd));
  const blocked = quotes.findIndex(
    (quote, i) => quote.blocked !== undefined || prices[i] === undefined,
  );
  const known = prices.filter((usd) => usd !== undefined);
  const whole = known.length > 0 && known.length === prices.length;
  return {
    exact: whole ? known.reduce((sum, usd) => sum + usd, 0) : null,
    blocked: blocked < 0 ? null : blocked,
  };
}

export function batchShort({
  takes,
  purse: purseOf,
  held: heldOn,
}: Accounts & {
  takes: readonly { provider: ProviderId; providerName: string; usd: number | null }[];
}): BatchShort | null {
  for (const provider of PREPAID) {
    const priced = takes.flatMap(({ usd, ...take }) =>
      take.provider === provider && usd !== null && Number.isFinite(usd) ? [{ ...take, usd }] : [],
    );
    const [first] = priced;
    const purse = first && purseOf(provider);
    if (!purse) continue;
    // As the press shows it: thirteen lines of half a cent each are seven cents, not thirteen.
    const sum = upToCents(priced.reduce((total, { usd }) => total + usd, 0));
    const held = heldOn(provider, purse.readAt);
    if (covers(purse, held, sum)) continue;
    return { ...shortBalance(first.providerName, purse, held, sum), takes: priced.length };
  }
  return null;
}

/** A price that was never shown admits nothing. */
const shownPrice = (usd: number | undefined): number =>
  readablePrice(usd) === undefined ? -1 : upToCents(usd ?? 0);

/**
 * The first take that costs more than its press showed. The press of a batch shows one sum: thirty takes that each
 * stay within their own cent may pass it.
 */
function dearerTake(takes: readonly BatchTake[], exact: number): number {
  const beyond = takes.findIndex(
    ({ quote, shown }) => (quote.usd ?? 0) > shownPrice(shown) + 1e-12,
  );
  const sum = takes.reduce((usd, { shown = 0 }) => usd + shown, 0);
  return beyond >= 0 || exact <= upToCents(sum) + 1e-9
    ? beyond
    : takes.findIndex(({ quote, shown = 0 }) => (quote.usd ?? 0) > shown);
}

export interface Batch extends Accounts {
  takes: readonly BatchTake[];
  /** What the folder spent so far. */
  spent: number;
  budget: number | undefined;
}

export function admitBatch(batch: Batch): BatchRefusal | null {
  const { takes, spent, budget } = batch;
  const { blocked, exact } = quoteMany(takes.map(({ quote }) => quote));
  const placed = [...takes.entries()];
  const short = batchShort({
    ...batch,
    takes: takes.map((take) => ({ ...take, usd: take.quote.usd })),
  });

  const stuck = placed.find(([index]) => index === blocked);
  if (stuck) {
    const [index, { model, quote }] = stuck;
    // The creator pressed for the whole batch, not for its first take.
    if (short && quote.reason?.code === "balance_short") return { code: "balance", reason: short };
    const why = quote.blocked ?? `${model} publishes no readable price.`;
    return {
      code: "take",
      index,
      model,
      blocked: why,
      ...(quote.reason && { reason: quote.reason }),
    };
  }
  const estimate = exact ?? 0;
  const dearerAt = dearerTake(takes, estimate);
  const dearer = placed.find(([index]) => index === dearerAt);
  if (dearer) {
    const [index, { model, quote }] = dearer;
    return { code: "price", index, model, usd: upToCents(quote.usd ?? 0) };
  }
  const ask = takes.find(({ quote }) => quote.ask)?.quote.ask;
  if (ask) return { code: "ask", ask };

  if (budget !== undefined && passesBudget(budget, spent, estimate)) {
    const reason = { code: "over_budget", spent, budget, estimate, takes: takes.length } as const;
    return { code: "budget", reason };
  }
  return short && { code: "balance", reason: short };
}
