/**
 * Dollars as they are written in English or in French: thousands apart or not, cents after a point or a comma. Three
 * digits after a point are neither cents nor, in these languages, thousands: nobody can tell $1 from $1,000 there.
 */
const DOLLARS = /^(\d*|[1-9]\d{0,2}(?:,\d{3})+(?!,)|[1-9]\d{0,2}(?:\s\d{3})+)(?:[.,](\d{0,2}))?$/u;

/** What the creator wrote as a ceiling, in dollars. Null clears it; nothing for what is no amount above 0. */
export function ceilingOf(text: string): number | null | undefined {
  // An input method may write wide digits, and a wide sign before them.
  const plain = text.normalize("NFKC");
  const written = plain.replace(/^\s*\$|\$\s*$/gu, "").trim();
  if (written === "") return null;
  const [, whole = "", cents = ""] = DOLLARS.exec(written) ?? [];
  const usd = Number(`${whole.replace(/\D/gu, "")}.${cents}`);
  return usd > 0 && Number.isFinite(usd) ? usd : undefined;
}
