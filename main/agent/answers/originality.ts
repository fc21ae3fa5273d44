import type { PictureVerdict } from "../../../shared/answers.ts";
import { fail, flag, list, object, positiveInteger, read } from "./fields.ts";

/** Reads the verdicts on a show's design pictures: one for each picture that was sent, in any order. */
export function readOriginalityAnswer(
  text: string,
  count: number,
): { ok: true; answer: PictureVerdict[] } | { ok: false } {
  const answer = read(text, ({ pictures }) => {
    const verdicts = list(pictures, "pictures", count).map((value) => verdictOf(value, count));
    return new Set(verdicts.map(({ n }) => n)).size === count ? verdicts : fail("pictures");
  });
  return answer.ok ? answer : { ok: false };
}

function verdictOf(value: unknown, count: number): PictureVerdict {
  const { n, close, like, change } = object(value, "pictures");
  const number = positiveInteger(n, "n");
  return {
    n: number <= count ? number : fail("n"),
    close: flag(close, "close") ?? fail("close"),
    like: words(like),
    change: words(change),
  };
}

const words = (value: unknown): string => (typeof value === "string" ? value.trim() : "");
