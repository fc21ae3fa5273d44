import type { Language } from "./bridge.ts";

/** Building a format costs a hundred times its use, and a page asks for the same few at each price. */
const formats = new Map<string, Intl.NumberFormat>();

function formatOf(language: Language, decimals: number): Intl.NumberFormat {
  const key = `${language} ${decimals}`;
  const format =
    formats.get(key) ??
    new Intl.NumberFormat(language, {
      style: "currency",
      currency: "USD",
      currencyDisplay: "narrowSymbol",
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
    });
  formats.set(key, format);
  return format;
}

/** An amount with its decimals, however small it is. */
export const exactDollars = (usd: number, language: Language, decimals = 2): string =>
  Number.isFinite(usd) ? formatOf(language, decimals).format(usd) : "—";

/** An amount as the creator reads it: nothing that costs something reads as nothing. */
export const dollars = (usd: number, language: Language, decimals = 2): string =>
  usd > 0 && usd < 0.01
    ? `<${exactDollars(0.01, language)}`
    : exactDollars(usd, language, decimals);
