import { dollars } from "../../shared/dollars.ts";
import { sinceWords, timeOfDay } from "../../shared/moments.ts";
import { shownHeld, shownUsd } from "../../shared/money.ts";
import { mainLanguage } from "./lookup.ts";

/** Amounts and times as the main process words them. */

export const amountText = (usd: number): string => dollars(usd, mainLanguage());

export const spentText = (usd: number): string => amountText(shownUsd(usd));

export const heldText = (usd: number): string => amountText(shownHeld(usd));

/** A number without its sign of currency, for texts that hold the sign themselves. */
export const money = (usd: number, decimals: number): string =>
  new Intl.NumberFormat(mainLanguage(), {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  }).format(usd);

/** A whole number; none when nobody knows it. */
export const count = (value: number | undefined): string =>
  value === undefined ? "?" : money(value, 0);

export const clockTime = (iso: string): string => timeOfDay(new Date(iso), mainLanguage());

/** A moment of today by its time alone, any other with its day. */
export const timeOf = (iso: string): string => sinceWords(iso, new Date(), mainLanguage());
