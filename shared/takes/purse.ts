import { PROVIDERS } from "../catalog/providers.ts";
import type { MissingHalf, ProviderInfo, Spendable } from "../connections.ts";
import type { ProviderId } from "../records.ts";

/** What a prepaid account can still spend, as it was last read. */

export const PREPAID: readonly ProviderId[] = PROVIDERS.flatMap(({ id, prepaid }) =>
  prepaid ? id : [],
);

export interface Purse {
  usd: number;
  /** Otherwise the amount is a bound: the account may have less. */
  complete: boolean;
  missing?: MissingHalf;
  readAt: string;
}

export function purseOf(info: ProviderInfo): Purse | null {
  const { id, connected, error, account = [], checkedAt: readAt } = info;
  if (!connected || !PREPAID.includes(id) || error !== undefined || !readAt) return null;
  const read = account.find(
    (fact): fact is Spendable => fact.key === "spendable" && Number.isFinite(fact.usd),
  );
  if (!read) return null;
  const { usd, complete, missing } = read;
  return { usd, complete, ...(!complete && missing && { missing }), readAt };
}
