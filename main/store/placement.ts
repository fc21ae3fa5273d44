import { lstatSync } from "node:fs";
import { dirname, isAbsolute, join, resolve } from "node:path";
import { FULL_COMMAS, FULL_STOPS, NOT_IN_NUMBER, wordsOf } from "../../shared/words.ts";

/** Where a new show's folder goes, what it is called, and which folders may become a show. */

/** The most characters of a folder name that is made from text. */
const LONGEST = 80;
/** The most bytes, of which file systems take 255: a number or an ending may follow. */
const LARGEST = 230;
const PHRASE_WORDS = 6;

const DASHES = /^[-–—]+$/u;
/** Full-width marks also end a phrase in the middle of what has no blanks, but for those that end what is quoted in it. */
const CLOSING = new RegExp(
  `[,.;:!?–—]+$|[${FULL_STOPS}${FULL_COMMAS}]${NOT_IN_NUMBER}(?![」』”’）]).*$`,
  "u",
);

const TITLE_LABEL = /^\s*(?:title|titre|タイトル|題名|标题|標題|片名|제목)\s*[:：]/iu;
/** How a script opens before it tells anything: the picture comes in, and a scene plays somewhere. */
const OPENING =
  /^(?:FADE IN\b|OUVERTURE EN FONDU|FONDU À L.OUVERTURE|(?:\d+[.)]?\s+)?(?:INT|EXT|I\/E)[./])/iu;

/** The first words of an idea, or of what a script tells, up to where its first phrase ends. */
export function firstPhrase(idea: string): string {
  const lines = idea
    .replace(TITLE_LABEL, "")
    .split("\n")
    .map((one) => one.trim())
    .filter(Boolean);
  const line = lines.find((one) => !OPENING.test(one)) ?? lines[0] ?? "";
  const phrase: string[] = [];
  for (const word of wordsOf(line).slice(0, PHRASE_WORDS)) {
    if (DASHES.test(word)) break;
    const bare = word.replace(CLOSING, "");
    if (bare !== "") phrase.push(bare);
    if (bare !== word) break;
  }
  return phrase.join(" ");
}

function shortened(name: string): string {
  const characters = [...name].slice(0, LONGEST);
  while (Buffer.byteLength(characters.join("")) > LARGEST) characters.pop();
  return characters.join("");
}

/** Looked for from the first of them alone: a title from anybody may hold a million, which would take minutes. */
const trimEnd = (name: string): string => name.replace(/(?<![. ])[. ]+$/u, "");

/** A name that every file system takes. It may be empty. */
export function folderName(text: string): string {
  const name = text
    .normalize("NFC")
    .replace(/[\t\n\r\f\v]/g, " ")
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what must go
    .replace(/[\u0000-\u001f\u007f]/g, "")
    .replace(/[/\\:*?"<>|]/g, " ")
    .replace(/\s+/gu, " ")
    .replace(/^[. ]+/u, "");
  return trimEnd(shortened(trimEnd(name)));
}

/** A link to a disk that is not there now takes its name too. */
const isTaken = (path: string): boolean => lstatSync(path, { throwIfNoEntry: false }) !== undefined;

/** The first of the name, the name and " 2", " 3" … that is not taken. */
export function freeFolder(parent: string, name: string, taken = isTaken): string {
  for (let n = 1; ; n++) {
    const folder = join(parent, n === 1 ? name : `${name} ${n}`);
    if (!taken(folder)) return folder;
  }
}

export type HereRefusal = "not_a_folder" | "already_mivo" | "too_wide" | "inside_mivo";

export interface HereFacts {
  isDirectory(path: string): boolean;
  isProject(path: string): boolean;
  home: string;
}

/** Why a folder that the creator chose cannot become a show where it is. */
export function hereRefusal(root: string, facts: HereFacts): HereRefusal | undefined {
  if (!isAbsolute(root) || !facts.isDirectory(root)) return "not_a_folder";
  const folder = resolve(root);
  if (facts.isProject(folder)) return "already_mivo";
  if (dirname(folder) === folder || folder === resolve(facts.home)) return "too_wide";
  for (let above = dirname(folder); dirname(above) !== above; above = dirname(above)) {
    if (facts.isProject(above)) return "inside_mivo";
  }
  return undefined;
}
