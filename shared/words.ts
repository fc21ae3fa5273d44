/* Scripts without capitals. In kanji and kana no blanks stand between words either. */

const WITHOUT_CAPITALS = ["ja", "ko", "zh"];
export const hasCapitals = (language: string): boolean => !WITHOUT_CAPITALS.includes(language);

export const KANA = /[\p{Script=Hiragana}\p{Script=Katakana}ー]/u;
export const KANJI_OR_KANA = new RegExp(`${KANA.source}|\\p{Script=Han}`, "u");
export const HANGUL = /\p{Script=Hangul}/u;
const CAPITAL_FREE = new RegExp(`(?:${KANJI_OR_KANA.source}|${HANGUL.source})`, "u");

/* Japanese and Chinese marks, which no blank follows. */

export const FULL_STOPS = "。！？";
export const FULL_COMMAS = "、，；：";
export const DIGIT = "[\\p{Nd}〇零一二三四五六七八九十百千万萬亿億两兩]";
/** Behind a mark: it ends nothing within numbers, as in 2、3人, 二、三日 and 10：30. */
export const NOT_IN_NUMBER = `(?!(?<=${DIGIT}.)${DIGIT})`;

/* Words */

/** The words of a text, split at white space. */
export const wordsOf = (text: string): string[] => text.split(/\s+/u).filter((word) => word !== "");

const segmenter = new Intl.Segmenter(undefined, { granularity: "word" });
/** Each segment holds on to a copy of its whole text, so that a script in one piece would take gigabytes. */
const CLAUSES = new RegExp(`[^${FULL_STOPS}${FULL_COMMAS}]{1,200}`, "gu");

/** How many words a text has, whether or not blanks part them. A script of sixty pages takes a tenth of a second. */
export const countWords = (text: string): number =>
  wordsOf(text)
    .flatMap((run) => (KANJI_OR_KANA.test(run) ? (run.match(CLAUSES) ?? []).map(wordsWithin) : 1))
    .reduce((sum, count) => sum + count, 0);

const wordsWithin = (clause: string): number =>
  [...segmenter.segment(clause)].filter(({ isWordLike }) => isWordLike).length;

/* Names */

export const isCapitalFree = (text: string): boolean => CAPITAL_FREE.test(text);

/** The parts of a name, as in 田中 健太 and カメリア・スミス. */
export const nameParts = (name: string): string[] =>
  name
    .normalize("NFC")
    .split(/[\s・·]+/u)
    .filter(Boolean);

/**
 * Names of people and places are the same when they differ only in case and surrounding space, and without capitals
 * also where one has its parts divided and the other has not.
 */
export function nameKey(name: string): string {
  const key = name.trim().toLowerCase();
  return isCapitalFree(key) ? nameParts(key).join("") : key;
}

/** A letter of a word whose end is seen: those of Ana end in "Anaの". */
const LETTER = `(?!${CAPITAL_FREE.source})[\\p{L}\\p{M}\\p{N}_]`;

/**
 * The source of a pattern that finds `pattern` only as whole words. Its edges know the letters of every
 * alphabet, where \b knows only ASCII.
 */
export const wholeWords = (pattern: string): string => `(?<!${LETTER})(?:${pattern})(?!${LETTER})`;

const SPELLED = new RegExp(`(?:${LETTER})+`, "gu");

/** The words of a text without the marks around and within them: "Kim", "s" and "coat" of "Kim’s coat,". */
export const spelledOf = (text: string): string[] => text.match(SPELLED) ?? [];

/** The source of a pattern that finds the text as it stands. */
export const literally = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&");

/** The text without halves of characters: a file, a print and the way to the window would each write them otherwise. */
export const wholeCharacters = (text: string): string => text.replace(/\p{Surrogate}/gu, "");

/** The text on one line, its words parted by single spaces. */
export const oneLine = (text: string): string => text.replace(/\s+/gu, " ").trim();

/** The first `units` UTF-16 units of a text, as far as they are whole characters. */
export const startOf = (text: string, units: number): string =>
  wholeCharacters(text.slice(0, units)).trim();
