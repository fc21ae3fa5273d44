import type { AccountFact, Spendable } from "../../../shared/connections.ts";
import type { ProviderContext } from "../contracts.ts";
import { type Fields, fieldsOf, num } from "../fields.ts";
import { getJson } from "../http.ts";
import { statusAlone } from "../scrub.ts";
import { keyHeaders, OPENROUTER } from "./access.ts";

/**
 * What an OpenRouter account can still spend. Two answers tell it, the account's credit and the key's own limit, and
 * either may fail to come.
 */

/** Where a creator buys credit. */
export const CREDITS_PAGE = "https://openrouter.ai/settings/credits";

const ACCOUNT_MS = 10_000;

/** Amounts in USD; null where one was not read. */
export interface AccountReading {
  balance: number | null;
  keyLimit: number | "uncapped" | null;
  keyRemaining: number | null;
  keyUsage: number | null;
  readBalance: boolean;
  readKey: boolean;
  /** What kept the service from telling of the key itself. */
  failure?: unknown;
}

interface Half {
  data: Fields;
  failure?: unknown;
}

async function readHalf({ key, base }: ProviderContext, path: string): Promise<Half> {
  try {
    const headers = keyHeaders(key);
    const { data } = await getJson(base + path, headers, OPENROUTER, ACCOUNT_MS, statusAlone);
    return { data: fieldsOf(data) };
  } catch (failure) {
    return { data: {}, failure };
  }
}

const less = (whole: number | undefined, part: number | undefined): number | null =>
  whole === undefined || part === undefined ? null : whole - part;

/** Only a management key reads the balance: another is refused, or told of an account where nothing ever moved. */
function balanceIn({ total_credits, total_usage }: Fields): number | null {
  const isUntold = total_credits === 0 && total_usage === 0;
  return isUntold ? null : less(num(total_credits), num(total_usage));
}

export async function readAccount(ctx: ProviderContext): Promise<AccountReading> {
  const [credits, ofKey] = await Promise.all([readHalf(ctx, "/credits"), readHalf(ctx, "/key")]);
  const balance = balanceIn(credits.data);
  const limit = num(ofKey.data.limit);
  const usage = num(ofKey.data.usage);
  const keyLimit = ofKey.data.limit === null ? "uncapped" : (limit ?? null);
  const keyRemaining = num(ofKey.data.limit_remaining) ?? less(limit, usage);
  return {
    balance,
    keyLimit,
    keyRemaining,
    keyUsage: usage ?? null,
    readBalance: balance !== null,
    readKey: keyLimit === "uncapped" || keyRemaining !== null,
    failure: ofKey.failure,
  };
}

/** The least of what was read. With one half unread the account may hold less. */
function spendableOf(reading: AccountReading): Spendable | null {
  const { balance, keyRemaining, readBalance, readKey } = reading;
  const read: Pick<Spendable, "complete" | "missing"> =
    readBalance && readKey
      ? { complete: true }
      : { complete: false, missing: readBalance ? "key" : "balance" };
  if (keyRemaining !== null && (balance === null || keyRemaining < balance)) {
    return { key: "spendable", usd: keyRemaining, bound: "key-limit", ...read };
  }
  return balance === null ? null : { key: "spendable", usd: balance, bound: "balance", ...read };
}

function limitFact({ keyLimit }: AccountReading): AccountFact {
  if (keyLimit === null) return { key: "keyUnknown" };
  return keyLimit === "uncapped" ? { key: "keyUncapped" } : { key: "keyLimit", usd: keyLimit };
}

export function accountFacts(reading: AccountReading): AccountFact[] {
  const { balance, keyUsage } = reading;
  const facts: AccountFact[] = [];
  const spendable = spendableOf(reading);
  if (spendable) facts.push(spendable);
  if (balance !== null) facts.push({ key: "balance", usd: balance });
  facts.push(limitFact(reading));
  if (keyUsage !== null) facts.push({ key: "keySpent", usd: keyUsage });
  return facts;
}
