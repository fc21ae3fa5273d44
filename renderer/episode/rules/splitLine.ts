import { FULL_COMMAS, FULL_STOPS, NOT_IN_NUMBER } from "../../../shared/words.ts";

/** Behind a full-width mark and what closes with it, unless the line ends there. */
const behind = (marks: string): string =>
  `(?<![${marks}])[${marks}]${NOT_IN_NUMBER}[${FULL_STOPS}…]*[」』”’）]*\\s*(?=[^\\s${FULL_STOPS}…」』”’）])`;

/**
 * Where a line may be cut in two, the better places first: after a sentence, after a clause, between words. The blanks
 * that French sets within its marks are no such place.
 */
const CUTS = [
  new RegExp(`(?<![.!?…])[.!?…]+(?:["”’)]|\\s*»)*\\s+|${behind(FULL_STOPS)}`, "gu"),
  new RegExp(`[,;:—–]\\s+|${behind(FULL_COMMAS)}`, "gu"),
  /(?<![«\s])\s+(?![\s!?;:»])/g,
];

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
