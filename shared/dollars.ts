import type { Language } from "./bridge.ts";

/** An amount as the creator reads it: nothing that costs something reads as nothing. */
export function dollars(usd: number, language: Language, decimals = 2): string {
  if (!Number.isFinite(usd)) return "—";
  const format = new Intl.NumberFormat(language, {
    style: "currency",
    currency: "USD",
    currencyDisplay: "narrowSymbol",
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  });
  return usd > 0 && usd < 0.01 ? `<${format.format(0.01)}` : format.format(usd);
}
