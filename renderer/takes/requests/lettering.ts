import { hasCapitals, isCapitalFree } from "../../../shared/words.ts";
import { isToBeRead } from "./toBeRead.ts";

/**
 * What is written on a sign, a screen or a letter in frame: a shot's description has it in capitals, and where a
 * script has none, in brackets.
 */

const BRACKETED = /【([^【】]*)】/gu;

const LETTER = "[\\p{L}\\p{N}_-]";
const START = "(?:[-'’](?=\\d))?[\\p{Lu}\\p{Sc}\\d(#]";
/** A colon only as in "23:15": any other stands before the words of a sign, or after them. */
const REST =
  "(?:[\\p{Lu}\\p{Sc}\\d'’.,!?%°&()/]|(?<=\\d)(?:[:h](?=\\d)|\\p{Zs}h\\p{Zs}(?=\\d)|\\p{Zs}(?=[%°])))*";
const TOKEN = `(?<!${LETTER})${START}${REST}(?:(?:-|(?<=\\d)–(?=\\d))[\\p{Lu}\\d]${REST})*(?!${LETTER})`;
/** As in "It reads EXIT. TOM runs": behind "DR." or an initial, a name goes on. */
const SENTENCE = `(?<=[.!?]\\p{Zs})(?<!(?<!${LETTER})(?:\\p{L}|[DMS]RA?S?|ST|PROF)\\.\\p{Zs})(?:\\p{Lu}+\\p{Zs}){1,3}\\p{Ll}`;
const PIECES = new RegExp(`${TOKEN}(?:(?:\\p{Zs}[—–&-])?\\p{Zs}(?!${SENTENCE})${TOKEN})*`, "gu");

/** Begins a sentence, as in "A TAXI sign". */
const ENGLISH_ARTICLE = /(?<=(?:^|[.!?…]["”’)]?\s))A(?=\s)/gu;
const LEAST_CAPITALS = 3;
/** One by itself may begin any sentence: "A TV hums". */
const CAPITAL = /(?!(?<!\S).(?!\S))\p{Lu}/gu;

const QUOTED = /[«"“]([^«»"“”]*)[»"”]/gu;

/** What descriptions speak of in capitals though it is written nowhere. */
const MENTIONED = new Set(
  [
    "ATV BMW BMX LKW PKW RER SUV TGV TIR VTT",
    "CEO CFO COO CTO EMT PDG SAMU SDF SEK VIP",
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
 * CCTV in any text. Nor is a name, unless it is told to be read: each word of `names`, and of `cast` only whole names,
 * or a TAXI sign would be the Taxi Driver.
 */
export function letteringIn(
  description: string,
  names: readonly string[] = [],
  language = "en",
  cast: readonly string[] = [],
): string[] {
  const bracketed = [...description.matchAll(BRACKETED)].map(([, inner = ""]) => inner.trim());
  const marksByCapitals = hasCapitals(language) || !isCapitalFree(description);
  const text = description.replace(BRACKETED, "\n");
  const plain = language === "en" ? text.replace(ENGLISH_ARTICLE, "a") : text;
  const written = marksByCapitals ? inCapitals(plain, names, cast) : [];
  return [...new Set([...bracketed.filter(Boolean), ...written])];
}

function nameTest(names: readonly string[], cast: readonly string[]): (piece: string) => boolean {
  const parts = new Set(names.flatMap(nameWords));
  const whole = new Set(cast.map((name) => nameWords(name).join(" ")));
  return (piece) => {
    const words = nameWords(piece);
    return (
      words.length > 0 && (whole.has(words.join(" ")) || words.every((word) => parts.has(word)))
    );
  };
}

/** How far the words around a piece are looked at. */
const REACH = 100;

function inCapitals(text: string, names: readonly string[], cast: readonly string[]): string[] {
  const matches = [...text.matchAll(PIECES)];
  // As in most descriptions, of which a film has hundreds.
  if (matches.length === 0) return [];
  const isName = nameTest(names, cast);
  return matches.flatMap(({ 0: match, index }) => {
    const piece = match.replace(/(?<![.,'’])[.,'’]+$/u, "");
    const end = index + piece.length;
    const before = text.slice(Math.max(0, index - REACH), index);
    const after = text.slice(end, end + REACH);
    const isNamed = isName(piece);
    const isLong = (piece.match(CAPITAL) ?? []).length >= LEAST_CAPITALS;
    const isThere =
      (isNamed ? wasCalled(piece, before) : isLong && !isMentioned(piece)) ||
      (/..|\d/u.test(piece) && isToBeRead(before, piece, after, isNamed));
    return isThere ? [piece] : [];
  });
}

/** The name stands there as outside of scripts: "Ines", and in capitals then on her badge. */
function wasCalled(name: string, before: string): boolean {
  const called = wordsIn((before.match(/\p{Lu}[\p{Ll}\p{M}]+/gu) ?? []).join(" "));
  return nameWords(name).every((word) => called.includes(word));
}

/** The description with its lettering out of brackets, which are ours alone. */
export const unbracketed = (description: string): string =>
  description.replace(BRACKETED, (_, inner: string) => inner.trim());

/** The description with its lettering out of quotation marks too, which would be drawn. */
export const unquoteLettering = (description: string, lettering: readonly string[]): string =>
  unbracketed(description).replace(QUOTED, (whole, inner: string) =>
    lettering.includes(inner.trim()) ? inner.trim() : whole,
  );
