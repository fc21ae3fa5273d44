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

/** 健太 and 田中 of 田中健太, and 지훈 of 김지훈. Kana aren't cut: カメ of カメリア stands in every カメラ. */
function cutName(name: string): string[] {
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
