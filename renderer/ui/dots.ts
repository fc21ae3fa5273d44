/** The dots between the facts of a line, and the signs at the end of what a sentence quotes. */

/** A part never starts a line with its dot. */
export const DOT_SEPARATOR = "\u00a0·\u00a0";

export const joinWithDots = (parts: readonly (string | false | null | undefined)[]): string =>
  parts.filter(Boolean).join(DOT_SEPARATOR);

/** Texts are written with plain spaces around their dots. */
export const tidyDots = (text: string): string =>
  text.replace(/[ \u00a0]·[ \u00a0]/g, DOT_SEPARATOR);

/** For a name that a sentence ends with. A name of nothing but signs stays. */
export const withoutEndPunctuation = (text: string): string =>
  text.trim().replace(/[\s.,;:!?…]+$/, "") || text.trim();
