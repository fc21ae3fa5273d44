/**
 * The number that a field holds, with a point or a comma, and in the wide digits of a Japanese input method, too. Null
 * for what is no number.
 */
export function typedNumber(text: string): number | null {
  const written = text.normalize("NFKC").trim().replace(",", ".");
  const number = written === "" ? Number.NaN : Number(written);
  return Number.isFinite(number) ? number : null;
}
