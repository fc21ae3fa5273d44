const PRIME = 0x01000193;
/** Takes back the multiplication by it. */
const INVERSE = 0x359c449b;

const digits = (hash: number): string => (hash >>> 0).toString(16).padStart(8, "0");

/** FNV-1a, 32 bits, over the text's UTF-16 code units: eight lower-case hex digits. */
export const fnv = (text: string): string => fnvWith("811c9dc5", text);

/** The print of a text that goes on with `end` behind the one that `print` is of. */
export function fnvWith(print: string, end: string): string {
  let hash = Number.parseInt(print, 16);
  for (let i = 0; i < end.length; i++) hash = Math.imul(hash ^ end.charCodeAt(i), PRIME);
  return digits(hash);
}

/** The print of the text that `print` is of, without its `end`. */
export function fnvWithout(print: string, end: string): string {
  let hash = Number.parseInt(print, 16);
  for (let i = end.length - 1; i >= 0; i--) hash = Math.imul(hash, INVERSE) ^ end.charCodeAt(i);
  return digits(hash);
}

/** The text's print and that of its code points in reverse: sixteen hex digits. */
export const twoWay = (text: string): string => fnv(text) + fnv([...text].reverse().join(""));

/** Joins the parts of a print: a character that no text of a record holds. */
export const JOINER = "\u241e";

export const byCodeUnits = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);

/**
 * The one JSON text of a value: compact, members in the order of their keys' code units, members without a
 * value left out. Written by hand, because an object's integer-like keys always come first in JSON.stringify.
 */
export function canonical(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(canonical).join(",")}]`;
  if (value !== null && typeof value === "object") {
    const members = Object.entries(value)
      .filter(([, member]) => member !== undefined)
      .sort(([a], [b]) => byCodeUnits(a, b))
      .map(([key, member]) => `${JSON.stringify(key)}:${canonical(member)}`);
    return `{${members.join(",")}}`;
  }
  return JSON.stringify(value) ?? "null";
}
