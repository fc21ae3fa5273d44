import type { Character } from "../../../shared/records.ts";
import { nameParts } from "../../../shared/words.ts";

/** Whether a text calls somebody by a name in kanji, kana or Hangul, which no blank sets off. */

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
export function isCalled(
  text: string,
  name: string,
  others: readonly Pick<Character, "name">[],
): boolean {
  const theirs = new Set(others.flatMap((one) => callNames(one.name)));
  const composed = text.normalize("NFC");
  return callNames(name).some((one) => !theirs.has(one) && standsIn(composed, one));
}
