/**
 * Where a line may be cut in two, the better places first: after a sentence, after a clause, between words. The blanks
 * that French sets within its marks are no such place.
 */
const CUTS = [/[.!?…]+(?:["”’)]|\s*»)*\s+/g, /[,;:—–]\s+/g, /(?<![«\s])\s+(?![\s!?;:»])/g];

/** Cuts a line in two near its middle; nothing where it has no place for that. */
export function splitLineAtMiddle(line: string): [first: string, second: string] | undefined {
  const text = line.trim();
  const middle = text.length / 2;
  const places = CUTS.map((cut) =>
    [...text.matchAll(cut)].map((match) => match.index + match[0].length),
  );
  const [place] = (places.find((found) => found.length > 0) ?? []).sort(
    (a, b) => Math.abs(a - middle) - Math.abs(b - middle),
  );
  return place === undefined ? undefined : [text.slice(0, place).trim(), text.slice(place).trim()];
}
