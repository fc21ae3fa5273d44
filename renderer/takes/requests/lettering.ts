import { hasCapitals, isCapitalFree } from "../../../shared/words.ts";
import { isNameToRead, isSetOff, isToBeRead } from "./toBeRead.ts";

/**
 * What is written on a sign, a screen or a letter in frame: a shot's description has it in capitals, and where a
 * script has none, in brackets.
 */

const BRACKETED = /【([^【】]*)】/gu;

const LETTER = "[\\p{L}\\p{N}_-]";
const START = "(?:-(?=\\d))?[\\p{Lu}\\p{Sc}\\d(#]";
/** A colon only as in "23:15": any other stands before the words of a sign, or after them. */
const REST =
  "(?:[\\p{Lu}\\p{Sc}\\d'’.,!?%°&()/]|(?<=\\d)(?:[:h](?=\\d)|\\p{Zs}h\\p{Zs}(?=\\d)|\\p{Zs}(?=[%°])))*";
/** Most letters begin none: these are passed over first. */
const TOKEN = `(?=${START})(?<!${LETTER})${START}${REST}(?:(?:-|(?<=\\d)–(?=\\d))[\\p{Lu}\\d]${REST})*(?!${LETTER})`;
const CANDIDATES = new RegExp(`${TOKEN}(?:(?:\\p{Zs}[—–&-])?\\p{Zs}${TOKEN})*`, "gu");

const SENTENCE_END = /(?<=[.!?]) /u;
/** Begins a sentence, as in "It reads EXIT. I stop", unless it is an initial. */
const LONE_LETTER = /^\p{Lu}(?![\p{L}\p{N}_.])/u;
const LEAST_CAPITALS = 3;
/** One by itself may begin any sentence: "A TV hums". */
const CAPITAL = /(?!(?<!\S).(?!\S))\p{Lu}/gu;

const QUOTED = /[«"“]([^«»"“”]*)[»"”]/gu;

/** What descriptions speak of in capitals though it is written nowhere. */
const MENTIONED = new Set(
  [
    "ATV BMW BMX LKW PKW RER SUV TGV TIR VTT",
    "CEO CFO COO CTO EMT PDG SDF SEK VIP",
    "ADN ARN CPR DNA DNS ECG EKG HIV ICU IRM MRI MRT RNA UCI UTI",
    "ATM CCTV DVD GPS LCD LED PDF PIN SIM SMS USB VHS WLAN",
    "CIA FBI KGB NASA NATO NGO NSA ONG ONU OTAN URSS USA USSR",
    "HLM OVNI POV UFO WWI WWII",
  ].flatMap((line) => line.split(" ")),
);

const wordsIn = (text: string): string[] =>
  text
    .toUpperCase()
    .replace(/['’]S(?!\p{L})/gu, "")
    .match(/[\p{L}\p{M}]+|\d+/gu) ?? [];

/** With an article, as in "L’ADN", too. */
function isMentioned(piece: string): boolean {
  const words = wordsIn(piece).filter((word) => word.length > 1);
  return words.length > 0 && words.every((word) => MENTIONED.has(word));
}

/** The words of a name, which a script may write with an age, as in "TOM (40)": a year is there to be read. */
const nameWords = (name: string): string[] =>
  wordsIn(name).filter((word) => !/^\d{1,3}$/u.test(word));

/**
 * The lettering of a description, each piece once. What a language without capitals has in them is none: it writes
 * CCTV in any text. Nor is a name, unless it is told to be read: each word of the `names` that a pasted script writes
 * in capitals, and the whole names of `cast`, as they would stand there. A TAXI sign is no Taxi Driver.
 */
export function letteringIn(
  description: string,
  names: readonly string[] = [],
  language = "en",
  cast: readonly string[] = [],
): string[] {
  const bracketed = [...description.matchAll(BRACKETED)].map(([, inner = ""]) => inner.trim());
  const marksByCapitals = hasCapitals(language) || !isCapitalFree(description);
  const isName = nameTest(names, cast);
  return [
    ...new Set([
      ...bracketed.filter(Boolean),
      ...(marksByCapitals ? inCapitals(description, isName, language) : []),
    ]),
  ];
}

type Test = (piece: string) => boolean;

function nameTest(names: readonly string[], cast: readonly string[]): Test {
  const script = new Set(names.flatMap(nameWords));
  return (piece) => {
    const words = nameWords(piece);
    return (
      (words.length > 0 && words.every((word) => script.has(word))) ||
      cast.includes(piece.replace(/['’]S$| \(\d+\)$/u, ""))
    );
  };
}

interface Piece {
  words: string;
  at: number;
}

function inCapitals(description: string, isName: Test, language: string): string[] {
  const text = description.replace(BRACKETED, ({ length }) => "\n".repeat(length));
  let calls: Map<string, number> | undefined;

  const isThere = ({ words, at }: Piece): boolean => {
    if (isName(words)) {
      calls ??= callsIn(text);
      return isNameToRead(text, at, words) || wasCalled(words, at, calls);
    }
    const isLong = (words.match(CAPITAL) ?? []).length >= LEAST_CAPITALS;
    if (isLong && !isMentioned(words)) return true;
    return isToBeRead(text, at, words) || (isLong && isSetOff(text, at, words));
  };

  return piecesIn(text, (piece) => isName(piece) || isMentioned(piece))
    .map((piece) => bare(piece, text, language))
    .filter((piece) => piece.words.length > 1 && isThere(piece))
    .map(({ words }) => words);
}

/** The runs of capitals and numbers, each where it stands. They go on past a full stop, but for what `isApart`. */
function piecesIn(text: string, isApart: Test): Piece[] {
  const pieces: Piece[] = [];
  for (const { 0: candidate, index } of text.matchAll(CANDIDATES)) {
    const [first = "", ...others] = candidate.split(SENTENCE_END);
    let piece = { words: first, at: index };
    let isLone = others.length > 0 && isApart(first);
    pieces.push(piece);
    for (const sentence of others) {
      const wasLone = isLone;
      isLone = isApart(sentence);
      if (wasLone || isLone || LONE_LETTER.test(sentence)) {
        piece = { words: sentence, at: piece.at + piece.words.length + 1 };
        pieces.push(piece);
      } else {
        piece.words += ` ${sentence}`;
      }
    }
  }
  return pieces;
}

/** Where "A" is no article, it begins a sign, as in "A VENDRE". */
const WITHOUT_A = ["fr", "es", "it"];

/** Without the marks behind it, and the article that begins its sentence. */
function bare({ words, at }: Piece, text: string, language: string): Piece {
  const piece = { words: words.replace(/(?<![.,'’])[.,'’]+$/u, ""), at };
  if (!words.startsWith("A ") || WITHOUT_A.includes(language)) return piece;
  const isFirst = /(?:^|[.!?…]["”»’)]*\s+)$/u.test(text.slice(Math.max(0, at - 5), at));
  return isFirst ? { words: piece.words.slice(2), at: at + 2 } : piece;
}

/** Where each word first stands as names do outside of scripts: "Ines", and in capitals then on her badge. */
function callsIn(text: string): Map<string, number> {
  const calls = new Map<string, number>();
  for (const { 0: word, index } of text.matchAll(/\p{Lu}[\p{Ll}\p{M}]+/gu)) {
    const capitals = word.toUpperCase();
    if (!calls.has(capitals)) calls.set(capitals, index);
  }
  return calls;
}

const wasCalled = (name: string, at: number, calls: Map<string, number>): boolean =>
  nameWords(name).every((word) => (calls.get(word) ?? at) < at);

/** The description with its lettering out of brackets, which are ours alone. */
export const unbracketed = (description: string): string =>
  description.replace(BRACKETED, (_, inner: string) => inner.trim());

/** The description with its lettering out of quotation marks too, which would be drawn. */
export const unquoteLettering = (description: string, lettering: readonly string[]): string =>
  unbracketed(description).replace(QUOTED, (whole, inner: string) =>
    lettering.includes(inner.trim()) ? inner.trim() : whole,
  );
