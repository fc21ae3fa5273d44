import { dollars, exactDollars } from "../../shared/dollars.ts";
import { round, shownUsd, upToCents } from "../../shared/money.ts";
import { currentLanguage } from "../app/words.ts";

/** Amounts and numbers as the window shows them. An amount that nobody knows reads as a dash. */

type Amount = number | null | undefined;

export const formatUsd = (amount: Amount, decimals = 2): string =>
  dollars(amount ?? Number.NaN, currentLanguage(), decimals);

/** Without cents where there are none: limits that the creator sets. */
export function formatUsdWhole(amount: Amount): string {
  const usd = amount ?? Number.NaN;
  const whole = Math.abs(usd - Math.round(usd)) < 1e-9;
  return exactDollars(usd, currentLanguage(), whole ? 0 : 2);
}

/** Up to the whole cent, also what is less than one. */
export const formatUsdUp = (amount: Amount): string => formatUsd(upToCents(amount ?? Number.NaN));

/** The price on a paid press, and what a take or a run cost. */
export const formatPriceUsd = (price: Amount): string => formatUsd(shownUsd(price ?? Number.NaN));

/** What a folder has spent for good: its total without what is still held. */
export const spentAfterHeld = (spend: { totalUsd: number; heldUsd: number }): number =>
  shownUsd(round(spend.totalUsd - spend.heldUsd));

export const formatNumber = (value: number, decimals = 3): string =>
  new Intl.NumberFormat(currentLanguage(), { maximumFractionDigits: decimals }).format(value);
