/** What the creator wrote as a ceiling, in dollars. Null clears it; nothing for what is none, which changes nothing. */
export function ceilingOf(text: string): number | null | undefined {
  const written = text.trim().replace(",", ".").replace(/^\$/, "").trim();
  if (written === "") return null;
  const usd = Math.round(Number(written) * 100) / 100;
  return Number.isFinite(usd) && usd > 0 ? usd : undefined;
}
