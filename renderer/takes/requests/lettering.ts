import { hasCapitals, isCapitalFree } from "../../../shared/words.ts";

/**
 * What is written on a sign, a screen or a letter in frame: a shot's description has it in capitals, and where a
 * script has none, in brackets.
 */

const BRACKETED = /【([^【】]*)】/gu;

const LETTER = "[\\p{L}\\p{N}_-]";
const START = "[\\p{Lu}\\p{Sc}\\d(#]";
/** A colon only as in "23:15": any other stands before the words of a sign, or after them. */
const REST = "(?:[\\p{Lu}\\p{Sc}\\d'’.,!?%&()/]|(?<=\\d):(?=\\d))*";
const TOKEN = `(?<!${LETTER})${START}${REST}(?:(?:-|(?<=\\d)–(?=\\d))[\\p{Lu}\\d]${REST})*(?!${LETTER})`;
const CANDIDATES = new RegExp(`${TOKEN}(?:(?: [—–&-] | )${TOKEN})*`, "gu");

/** A sentence ends before a single capital letter, as in "It reads EXIT. I stop". */
const SENTENCE_END = /(?<=[.!?]) (?=\p{Lu}(?![\p{L}\p{N}_]))/u;
const LEAST_CAPITALS = 3;
/** One by itself may begin any sentence: "A TV hums". */
const CAPITAL = /(?!(?<!\S).(?!\S))\p{Lu}/gu;

const QUOTED = /[«"“]([^«»"“”]*)[»"”]/gu;

/** A name or a number as a script writes it: "INES", "INÈS’S", "TOM (40)". */
const isScriptWord = (words: ReadonlySet<string>) => (word: string) =>
  words.has(word) || /^\d+$/u.test(word);

const wordsIn = (text: string): string[] =>
  text
    .toUpperCase()
    .replace(/['’]S(?!\p{L})/gu, "")
    .match(/[\p{L}\p{M}]+|\d+/gu) ?? [];

/**
 * The lettering of a description, each piece once. The names that a pasted script writes in capitals are none,
 * unless they stand in quotation marks. Nor are those of a language without capitals, which writes CCTV in any text.
 */
export function letteringIn(
  description: string,
  names: readonly string[] = [],
  language = "en",
): string[] {
  const bracketed = [...description.matchAll(BRACKETED)].map(([, inner = ""]) => inner.trim());
  const marksByCapitals = hasCapitals(language) || !isCapitalFree(description);
  return [
    ...new Set([
      ...bracketed.filter(Boolean),
      ...(marksByCapitals ? inCapitals(description, names) : []),
    ]),
  ];
}

function inCapitals(description: string, names: readonly string[]): string[] {
  const pieces = (description.replace(BRACKETED, "\n").match(CANDIDATES) ?? [])
    .flatMap((candidate) => candidate.split(SENTENCE_END))
    .map((piece) => piece.replace(/(?<![.,'’])[.,'’]+$/u, ""))
    .filter((piece) => (piece.match(CAPITAL) ?? []).length >= LEAST_CAPITALS);
  const lettering = [...new Set(pieces)];
  if (names.length === 0) return lettering;
  const quoted = [...description.matchAll(QUOTED)].map(([, inner = ""]) => inner);
  const isScripts = isScriptWord(new Set(names.flatMap(wordsIn)));
  return lettering.filter(
    (piece) => !wordsIn(piece).every(isScripts) || quoted.some((inner) => inner.includes(piece)),
  );
}

/** The description with its lettering out of brackets, which are ours alone. */
export const unbracketed = (description: string): string =>
  description.replace(BRACKETED, (_, inner: string) => inner.trim());

/** The description with its lettering out of quotation marks too, which would be drawn. */
export const unquoteLettering = (description: string, lettering: readonly string[]): string =>
  unbracketed(description).replace(QUOTED, (whole, inner: string) =>
    lettering.includes(inner.trim()) ? inner.trim() : whole,
  );
