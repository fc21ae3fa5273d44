/** The words of a text, split at white space. */
export const wordsOf = (text: string): string[] => text.split(/\s+/u).filter((word) => word !== "");

/** Names of people and places are the same when they differ only in case and surrounding space. */
export const nameKey = (name: string): string => name.trim().toLowerCase();

/**
 * The source of a pattern that finds `pattern` only as whole words. Its edges know the letters of every
 * alphabet, where \b knows only ASCII.
 */
export const wholeWords = (pattern: string): string =>
  `(?<![\\p{L}\\p{M}\\p{N}_])(?:${pattern})(?![\\p{L}\\p{M}\\p{N}_])`;

/** The text without halves of characters: a file, a print and the way to the window would each write them otherwise. */
export const wholeCharacters = (text: string): string => text.replace(/\p{Surrogate}/gu, "");

/** The text on one line, its words parted by single spaces. */
export const oneLine = (text: string): string => text.replace(/\s+/gu, " ").trim();

/** The first `units` UTF-16 units of a text, as far as they are whole characters. */
export const startOf = (text: string, units: number): string =>
  wholeCharacters(text.slice(0, units)).trim();
