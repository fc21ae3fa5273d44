import type { Character } from "../records.ts";
import { isCapitalFree, literally, nameParts, spelledOf, wholeWords, wordsOf } from "../words.ts";

/** Whether a text calls somebody by their name, whole or in part, and by one that they had before. */

type Named = Pick<Character, "name">;

/* In kanji, kana or Hangul, where no blank sets a name off */

/** Found only by themselves: アン stands in every アングル, and 母 in 祖母. */
const ALONE: readonly (readonly [name: RegExp, letter: string])[] = [
  [/^[\p{Script=Katakana}ー]+$/u, "[\\p{Script=Katakana}ー]"],
  [/^\p{Script=Han}$/u, "\\p{Script=Han}"],
];

function standsIn(text: string, name: string): boolean {
  const letter = ALONE.find(([alone]) => alone.test(name))?.[1];
  return letter === undefined
    ? text.includes(name)
    : new RegExp(`(?<!${letter})${name}(?!${letter})`, "u").test(text);
}

/** Where kana follow a family name in kanji, the given name begins. ちゃん is none: it stands behind anybody's. */
const KANA_GIVEN =
  /^(\p{Script=Han}+)((?!ちゃん$)\p{Script=Hiragana}{3,}|[\p{Script=Katakana}ー]{2,})$/u;

/**
 * 健太 and 田中 of 田中健太, さくら and 佐藤 of 佐藤さくら, and 지훈 of 김지훈. Kana alone aren't cut: カメ of カメリア stands in
 * every カメラ.
 */
function cutName(name: string): string[] {
  const [, family = "", given] = KANA_GIVEN.exec(name) ?? [];
  if (given !== undefined) return [given, ...(family.length > 1 ? [family] : [])];
  const kanji = /^\p{Script=Han}+$/u.test(name);
  if (!kanji && !/^\p{Script=Hangul}+$/u.test(name)) return [];
  return [name.slice(-2), ...(kanji && name.length === 4 ? [name.slice(0, 2)] : [])];
}

function callNames(name: string): string[] {
  const parts = nameParts(name);
  const [only = ""] = parts;
  return [
    name.normalize("NFC").trim(),
    parts.join(""),
    ...(parts.length === 1 ? cutName(only) : parts.filter((part) => part.length > 1)),
  ];
}

/** A name that one of the `others` has too tells nobody apart. */
function standsUnspaced(text: string, name: string, others: readonly Named[]): boolean {
  const composed = text.normalize("NFC");
  const called = callNames(name).filter((one) => standsIn(composed, one));
  const theirs = new Set(called.length > 0 ? others.flatMap((one) => callNames(one.name)) : []);
  return called.some((one) => !theirs.has(one));
}

/* In words */

/** Parts of names that stand in any sentence. */
const ARTICLES = new Set(["the", "les", "une", "der", "die", "das", "los", "las", "una"]);

const tells = (word: string): boolean => word.length > 2 && !ARTICLES.has(word.toLowerCase());

function standsInWords(text: string, name: string): boolean {
  const named = wordsOf(name).filter(tells).map(literally).join("|");
  return named !== "" && new RegExp(wholeWords(named), "iu").test(text);
}

export const isCalled = (text: string, name: string, others: readonly Named[]): boolean =>
  isCapitalFree(name) ? standsUnspaced(text, name, others) : standsInWords(text, name);

/* By an earlier name */

/** Each word has its own two blanks, so that it is found beside any other. */
const inSmall = (words: readonly string[]): string => ` ${words.join("  ")} `.toLowerCase();

/** In German, also "Noras". */
const inCases = (name: string): string[] => [name, name.replace(/ $/u, "s ")];

/**
 * Tells of an earlier name whether a text calls somebody so. What somebody is called today is theirs alone, and so is
 * each word of it: Nora is Nora Lind. But a Marie is no Marie-Claude.
 */
function callsIn(text: string, today: readonly Named[]): (name: string) => boolean {
  const words = spelledOf(text);
  // In small letters "will" is another word.
  const written = inSmall(words.map((word) => (/^\p{Ll}/u.test(word) ? "" : word)));
  const names = today.map(({ name }) => inSmall(spelledOf(name)));
  const theirs = new Set(today.flatMap(({ name }) => wordsOf(name.toLowerCase())));
  const stands = (whole: string, within: string): boolean => {
    const longer = names.filter((name) => name.includes(whole));
    const beside = longer
      .flatMap(inCases)
      .reduce((rest, name) => rest.replaceAll(name, ""), within);
    return !longer.includes(whole) && inCases(whole).some((one) => beside.includes(one));
  };
  return (name) => {
    if (isCapitalFree(name)) return standsUnspaced(text, name, today);
    const parts = spelledOf(name);
    const [only = ""] = parts;
    if (parts.length === 1) {
      return !theirs.has(only.toLowerCase()) && stands(inSmall(parts), written);
    }
    const isCalledSo = (part: string): boolean =>
      !names.some((one) => one.includes(part)) && stands(part, written);
    const told = parts.filter(tells).map((part) => inSmall([part]));
    return stands(inSmall(parts), inSmall(words)) || told.some(isCalledSo);
  };
}

/** The earlier names that a text still has, by the ids of those who gave them up. */
export function formerNamesIn(
  text: string,
  everybody: readonly Character[],
): ReadonlyMap<string, string[]> {
  const renamed = everybody.filter(({ formerNames }) => formerNames);
  if (renamed.length === 0) return new Map();
  const calls = callsIn(text, everybody);
  return new Map(
    renamed.flatMap(({ id, formerNames = [] }) => {
      const names = formerNames.filter(calls);
      return names.length > 0 ? [[id, names]] : [];
    }),
  );
}

/** For the writer: everybody's name of today by the earlier ones that a text still has. */
export function renamedIn(
  text: string,
  everybody: readonly Character[],
): Record<string, string> | undefined {
  const former = formerNamesIn(text, everybody);
  const renamed = everybody.flatMap(({ id, name }) =>
    (former.get(id) ?? []).map((earlier) => [earlier, name]),
  );
  return renamed.length > 0 ? Object.fromEntries(renamed) : undefined;
}
