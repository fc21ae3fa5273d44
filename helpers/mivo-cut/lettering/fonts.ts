/** The fonts that ship with the program: which letters each has, and how wide they are. */
import { readFileSync } from "node:fs";
import { basename, join } from "node:path";
import shipped from "../fonts.json" with { type: "json" };

export interface Font {
  /** What subtitles call it. */
  family: string;
  /** The name of its file in the fonts' folder. */
  file: string;
  /** How much larger than its letters a subtitle's font size is. */
  sizeFactor: number;
  has(character: string): boolean;
  /** In shares of the letters' size. */
  widthOf(character: string): number;
}

export type Script = keyof typeof shipped;

/** Opens a script's font when it is first asked for: the East Asian ones take megabytes each. */
export function openFonts(folder: string): (script: Script) => Font {
  const opened = new Map<Script, Font>();
  return (script) => {
    const font = opened.get(script) ?? readFont(folder, basename(shipped[script]));
    opened.set(script, font);
    return font;
  };
}

function readFont(folder: string, file: string): Font {
  const bytes = readFileSync(join(folder, file));
  const tables = new Map<string, number>();
  for (let index = 0; index < bytes.readUInt16BE(4); index++) {
    const entry = 12 + 16 * index;
    tables.set(bytes.toString("latin1", entry, entry + 4), bytes.readUInt32BE(entry + 8));
  }
  const table = (tag: string): number => {
    const offset = tables.get(tag);
    if (offset === undefined) throw new Error(`${file} has no ${tag} table.`);
    return offset;
  };
  const unitsPerEm = bytes.readUInt16BE(table("head") + 18);
  const windows = table("OS/2") + 74;
  const widths = table("hmtx");
  const widthCount = bytes.readUInt16BE(table("hhea") + 34);
  const glyphOf = glyphReader(bytes, table("cmap"));
  return {
    family: familyName(bytes, table("name")),
    file,
    // Subtitles are sized by the height that the font reserves for a line on Windows.
    sizeFactor: (bytes.readUInt16BE(windows) + bytes.readUInt16BE(windows + 2)) / unitsPerEm,
    has: (character) => glyphOf(codeOf(character)) !== 0,
    widthOf: (character) =>
      bytes.readUInt16BE(widths + 4 * Math.min(glyphOf(codeOf(character)), widthCount - 1)) /
      unitsPerEm,
  };
}

const codeOf = (character: string): number => character.codePointAt(0) ?? 0;

/** The family's name in the words written for Windows, which is where subtitles look for it. */
function familyName(bytes: Buffer, names: number): string {
  const [WINDOWS, FAMILY] = [3, 1];
  const texts = names + bytes.readUInt16BE(names + 4);
  for (let index = 0; index < bytes.readUInt16BE(names + 2); index++) {
    const record = names + 6 + 12 * index;
    if (bytes.readUInt16BE(record) !== WINDOWS || bytes.readUInt16BE(record + 6) !== FAMILY)
      continue;
    const start = texts + bytes.readUInt16BE(record + 10);
    const text = Buffer.from(bytes.subarray(start, start + bytes.readUInt16BE(record + 8)));
    return text.swap16().toString("utf16le");
  }
  throw new Error("The font has no name.");
}

/** Answers the number of a character's glyph; 0 is the glyph of what is missing. */
type GlyphOf = (code: number) => number;

function glyphReader(bytes: Buffer, cmap: number): GlyphOf {
  const tables = new Map<number, number>();
  for (let index = 0; index < bytes.readUInt16BE(cmap + 2); index++) {
    const table = cmap + bytes.readUInt32BE(cmap + 4 + 8 * index + 4);
    tables.set(bytes.readUInt16BE(table), table);
  }
  const [FIRST_65536, ALL] = [4, 12];
  const [all, first] = [tables.get(ALL), tables.get(FIRST_65536)];
  if (all !== undefined) return allGlyphs(bytes, all + 12);
  if (first !== undefined) return firstGlyphs(bytes, first);
  throw new Error("The font has no table of Unicode characters.");
}

/** From a table of ranges that covers all of Unicode. */
function allGlyphs(bytes: Buffer, groups: number): GlyphOf {
  const count = bytes.readUInt32BE(groups);
  return (code) => {
    let [low, high] = [0, count - 1];
    while (low <= high) {
      const middle = (low + high) >> 1;
      const group = groups + 4 + 12 * middle;
      const first = bytes.readUInt32BE(group);
      if (code < first) high = middle - 1;
      else if (code > bytes.readUInt32BE(group + 4)) low = middle + 1;
      else return bytes.readUInt32BE(group + 8) + code - first;
    }
    return 0;
  };
}

/** From a table of ranges that small fonts make do with: of their ends, their starts, and two ways on to the glyph. */
function firstGlyphs(bytes: Buffer, table: number): GlyphOf {
  const size = bytes.readUInt16BE(table + 6);
  const ends = table + 14;
  const [starts, shifts, lists] = [ends + size + 2, ends + 2 * size + 2, ends + 3 * size + 2];
  return (code) => {
    let range = 0;
    while (range < size && bytes.readUInt16BE(ends + range) < code) range += 2;
    if (range >= size || bytes.readUInt16BE(starts + range) > code) return 0;
    const shift = bytes.readUInt16BE(shifts + range);
    const list = bytes.readUInt16BE(lists + range);
    if (list === 0) return (code + shift) % 65536;
    const place = lists + range + list + 2 * (code - bytes.readUInt16BE(starts + range));
    const glyph = bytes.readUInt16BE(place);
    return glyph === 0 ? 0 : (glyph + shift) % 65536;
  };
}
