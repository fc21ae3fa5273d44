/** Sets text in lines that fit: in which font each letter stands, where lines break, how large it is. */
import { jaModel, Parser } from "budoux";
import {
  DIGIT,
  FULL_COMMAS,
  FULL_STOPS,
  HANGUL,
  KANA,
  KANJI_OR_KANA,
} from "../../../shared/words.ts";
import type { Font, Script } from "./fonts.ts";

export interface Run {
  font: Font;
  text: string;
}

/** Gives each letter of a text its font. */
export type Typesetter = (text: string) => Run[];

export interface Block {
  /** The letters' size in pixels. */
  size: number;
  lines: Run[][];
}

/** From one line's letters to the next one's, in shares of the letters' size. */
export const LINE_HEIGHT = 1.3;
/** How far letters shrink to fit, and how far only to keep a long word whole. */
const SMALLEST = 0.25;
const SMALLEST_UNBROKEN = 0.6;

const HAN = /\p{Script=Han}|[\u3000-\u303f\uff00-\uffef]/u;
const ARABIC = /\p{Script=Arabic}/u;
const HEBREW = /\p{Script=Hebrew}/u;
const SHARED = /[\p{P}\p{S}\p{Z}\p{Cf}]/u;
/** Emoji, and what only changes how they look: without a font for them, empty boxes would stand there. */
const DISPENSABLE = /[\p{Extended_Pictographic}\p{Emoji_Component}\p{VS}]/u;
/** Several emoji joined into one. Fonts may have some part of it, or the joiner, which bends Arabic letters. */
const JOINED_EMOJI =
  /(?:\p{Extended_Pictographic}[\p{EMod}\p{VS}]*\u200d)+\p{Extended_Pictographic}/gu;
const EMOJI_STYLE = "\ufe0f";
/** What has no plain blank before it, or brings its own. Quotation marks close here: before one that opens is a blank. */
const FOLLOWS_WORD = /(?![\p{Ps}\p{Pd}¿¡#@&])[\p{P}\u00a0\u202f]/u;

/**
 * `allTexts` are all words of the movie: the same Han character is drawn in another way in Japan and
 * in China, and only the letters around it tell which reader it is for.
 */
export function createTypesetter(
  fontFor: (script: Script) => Font,
  allTexts: readonly string[],
): Typesetter {
  const has = (script: RegExp) => allTexts.some((text) => script.test(text));
  const han: Script = has(KANA) ? "japanese" : has(HANGUL) ? "korean" : "chinese";

  /** None for marks that several scripts share. */
  const scriptOf = (character: string, alphabet: Script): Script | null => {
    if (KANA.test(character)) return "japanese";
    if (HANGUL.test(character)) return "korean";
    if (HAN.test(character)) return han;
    if (ARABIC.test(character)) return "arabic";
    if (HEBREW.test(character)) return "hebrew";
    return SHARED.test(character) ? null : alphabet;
  };

  /** None for what is better left out; letters of other scripts may have a font on the machine. */
  const fontWith = (character: string, script: Script): Font | null => {
    const scripts: Script[] = [script, "latin", "japanese", "chinese", "korean"];
    const found = scripts.find((candidate) => fontFor(candidate).has(character));
    if (found) return fontFor(found);
    return DISPENSABLE.test(character) ? null : fontFor(script);
  };

  return (text) => {
    // Left out too, so that it is known where they stood.
    const characters = [...text.replace(JOINED_EMOJI, EMOJI_STYLE)];
    // What is read from the right keeps its order only within one font, and these have Latin letters.
    const alphabet = ARABIC.test(text) ? "arabic" : HEBREW.test(text) ? "hebrew" : "latin";
    const runs: Run[] = [];
    let current =
      characters.map((letter) => scriptOf(letter, alphabet)).find((script) => script !== null) ??
      alphabet;
    let afterEmoji = false;
    for (const character of characters) {
      // A quotation mark or a full stop looks like the words that it stands with.
      current = scriptOf(character, alphabet) ?? current;
      const font = fontWith(character, current);
      const last = runs.at(-1);
      if (last && afterEmoji && FOLLOWS_WORD.test(character)) {
        last.text = last.text.replace(/ $/, "");
      }
      afterEmoji = !font;
      // Of the blanks around an emoji that is left out one stays.
      if (!font || (character === " " && last?.text.endsWith(" "))) continue;
      if (last?.font === font) last.text += character;
      else runs.push({ font, text: character });
    }
    return runs;
  };
}

/** What stays on one line. Widths are in shares of the letters' size. */
interface Piece {
  text: string;
  width: number;
  /** Without the blanks at its end, which a line's end swallows. */
  inked: number;
}

/**
 * The text in lines no wider than the room, as large as fits its height up to the size asked for.
 * Letters shrink before a word is broken.
 */
export function fitText(
  text: string,
  setRuns: Typesetter,
  room: { width: number; height: number; size: number },
): Block {
  const measured = (text: string): Piece => {
    const width = widthOf(setRuns(text));
    return { text, width, inked: width - widthOf(setRuns(/\s*$/.exec(text)?.[0] ?? "")) };
  };
  const paragraphs = text
    .split("\n")
    .map((paragraph) => paragraph.trim())
    // One of emoji alone would leave an empty line.
    .filter((paragraph) => setRuns(paragraph).some((run) => run.text.trim() !== ""))
    .map((paragraph) => phrasesIn(paragraph).map(measured));

  const mark = directionMark(text);
  const canStayWhole = ({ inked }: Piece) => inked * room.size * SMALLEST_UNBROKEN <= room.width;
  for (let share = 1; ; share *= 0.95) {
    const size = room.size * share;
    const width = room.width / size;
    const tooWide = ({ inked }: Piece) => inked > width;
    const fitting = paragraphs.map((pieces) =>
      pieces.flatMap((piece) => (tooWide(piece) ? wordsIn(piece.text).map(measured) : [piece])),
    );
    if (fitting.flat().some((piece) => tooWide(piece) && canStayWhole(piece))) continue;
    const lines = fitting.flatMap((pieces) =>
      breakLines(
        pieces.flatMap((piece) => (tooWide(piece) ? graphemes(piece.text).map(measured) : [piece])),
        width,
      ),
    );
    if (lines.length * LINE_HEIGHT * size <= room.height || share < SMALLEST) {
      return { size, lines: lines.map((line) => setRuns(mark + line)) };
    }
  }
}

/** What tells each line the direction of the whole text, whichever word it begins with. */
function directionMark(text: string): string {
  const [fromLeft, fromRight] = ["\u200e", "\u200f"];
  const letters = text.match(/\p{L}/gu) ?? [];
  const count = letters.filter((letter) => ARABIC.test(letter) || HEBREW.test(letter)).length;
  if (count === 0) return "";
  return count * 2 > letters.length ? fromRight : fromLeft;
}

const widthOf = (runs: Run[]): number =>
  runs.reduce(
    (sum, { font, text }) => sum + [...text].reduce((run, letter) => run + font.widthOf(letter), 0),
    0,
  );

/** As few lines as the pieces need, of which as many end with a clause as can. */
function breakLines(pieces: Piece[], width: number): string[] {
  const count = fill(pieces, width).length;
  const clauses = clausesOf(pieces);
  const lines = [
    clauses.flatMap((clause) => (fill(clause, width).length > 1 ? clause : fill(clause, width))),
    clauses.flatMap((clause) => balance(clause, width)),
    pieces,
  ]
    .filter((parts) => fill(parts, width).length === count)
    .map((parts) => balance(parts, width))
    .reduce((best, next) => (clauseEnds(next) > clauseEnds(best) ? next : best));
  return lines.map(({ text }) => text.trimEnd());
}

/** As few lines as the pieces need, each about as long as the others. */
function balance(pieces: Piece[], width: number): Piece[] {
  const count = fill(pieces, width).length;
  let [tooNarrow, wideEnough] = [Math.max(...pieces.map(({ inked }) => inked)), width];
  while (wideEnough - tooNarrow > 0.25) {
    const middle = (tooNarrow + wideEnough) / 2;
    if (fill(pieces, middle).length === count) wideEnough = middle;
    else tooNarrow = middle;
  }
  return fill(pieces, wideEnough);
}

function fill(pieces: Piece[], width: number): Piece[] {
  const lines: Piece[] = [];
  for (const piece of pieces) {
    const line = lines.at(-1);
    if (line && line.width + piece.inked <= width) lines[lines.length - 1] = joined(line, piece);
    else lines.push(piece);
  }
  return lines;
}

const joined = (before: Piece, { text, width, inked }: Piece): Piece => ({
  text: before.text + text,
  width: before.width + width,
  inked: before.width + inked,
});

/** Without blanks between words, its mark alone shows where a clause ends. */
const CLAUSE_END = new RegExp(
  `(?:[${FULL_STOPS}${FULL_COMMAS}]|(?<=${KANJI_OR_KANA.source})[…!?]+)[\\p{Pe}\\p{Pf}]*\\s*$`,
  "u",
);

const clauseEnds = (lines: readonly Piece[]): number =>
  lines.filter(({ text }) => CLAUSE_END.test(text)).length;

function clausesOf(pieces: readonly Piece[]): Piece[][] {
  const clauses: Piece[][] = [];
  let isNew = true;
  for (const piece of pieces) {
    if (isNew) clauses.push([]);
    clauses.at(-1)?.push(piece);
    isNew = CLAUSE_END.test(piece.text);
  }
  return clauses;
}

const words = new Intl.Segmenter(undefined, { granularity: "word" });
const letters = new Intl.Segmenter(undefined, { granularity: "grapheme" });
const graphemes = (text: string) => Array.from(letters.segment(text), ({ segment }) => segment);
const phraseParser = new Parser(jaModel);

const BREAKS_ANYWHERE = new RegExp(`${HAN.source}|${KANA.source}`, "u");
/** What may not begin a line: closing marks, and kana that belong to the sound before them. */
const STAYS_BEHIND = /^[\p{Pe}\p{Pf}\p{Po}ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ々～〜]/u;
/** Opening marks, and numbers, which keep what they count: 500万元, 三十年, 2か月. */
const HOLDS_NEXT = new RegExp(`(?:[\\p{Ps}\\p{Pi}]|${DIGIT}[かカヵケヶ]?)$`, "u");
const HOLDS_NUMBER = new RegExp(`${DIGIT}[${FULL_COMMAS}]$`, "u");
const BEGINS_WITH_NUMBER = new RegExp(`^${DIGIT}`, "u");
/** A French quotation opens with a blank on either side of its mark; a German one ends with the same mark. */
const OPENS_QUOTATION = /(?:^|\s)«\s$/u;

/** The pieces between which a line may end: at blanks, and between words without blanks where `begins` lets one begin. */
function unbreakable(text: string, begins: (word: Intl.SegmentData) => boolean): string[] {
  const pieces: string[] = [];
  for (const word of words.segment(text)) {
    const { segment } = word;
    const before = pieces.at(-1);
    // A no-break space holds what it stands between.
    const afterBlank =
      before !== undefined && /[ \t\u3000]$/.test(before) && !OPENS_QUOTATION.test(before);
    const betweenWords =
      before !== undefined &&
      (BREAKS_ANYWHERE.test(before.slice(-1)) || BREAKS_ANYWHERE.test(segment.slice(0, 1))) &&
      !HOLDS_NEXT.test(before) &&
      !(HOLDS_NUMBER.test(before) && BEGINS_WITH_NUMBER.test(segment)) &&
      begins(word);
    const isBlank = /^[ \t\u3000]+$/.test(segment);
    if (
      before === undefined ||
      (!isBlank && !STAYS_BEHIND.test(segment) && (afterBlank || betweenWords))
    ) {
      pieces.push(segment);
    } else pieces[pieces.length - 1] = before + segment;
  }
  return pieces;
}

/** Japanese lines end between phrases. The parser of these cuts words too, which the segmenter knows. */
function phrasesIn(text: string): string[] {
  if (!KANA.test(text)) return unbreakable(text, () => true);
  const starts = new Set(phraseParser.parseBoundaries(text));
  return unbreakable(text, ({ index }) => starts.has(index));
}

/** Of a phrase that is longer than a line. A single character mostly belongs to the word before it. */
const wordsIn = (phrase: string): string[] =>
  unbreakable(phrase, ({ segment }) => segment.length > 1);
