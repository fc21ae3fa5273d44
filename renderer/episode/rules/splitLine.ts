import { FULL_COMMAS, FULL_STOPS, NOT_IN_NUMBER } from "../../../shared/words.ts";

/** Behind full-width marks and what closes with them, unless the line ends there. */
const behind = (marks: string): string =>
  `${marks}${NOT_IN_NUMBER}[${FULL_STOPS}…]*[」』”’）]*\\s*(?=[^\\s${FULL_STOPS}…」』”’）])`;

/** Looked for from the first of its marks alone: a line of nothing but "。…" would be read to its end from each one. */
const BEHIND_SENTENCE = behind(`(?<![${FULL_STOPS}…])…*[${FULL_STOPS}]`);
const BEHIND_CLAUSE = behind(`(?<![${FULL_COMMAS}])[${FULL_COMMAS}]`);

/**
 * Where a line may be cut in two, the better places first: after a sentence, after a clause, between words. The blanks
 * that French sets within its marks are no such place.
 */
const CUTS = [
  new RegExp(`(?<![.!?…])[.!?…]+(?:["”’)]|\\s*»)*\\s+|${BEHIND_SENTENCE}`, "gu"),
  new RegExp(`[,;:—–]\\s+|${BEHIND_CLAUSE}`, "gu"),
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
