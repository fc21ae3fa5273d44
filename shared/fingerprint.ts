/** FNV-1a, 32 bits, over the text's UTF-16 code units. `begun` is the hash of a text that this one goes on from. */
export function hashOf(text: string, begun = 0x811c9dc5): number {
  let hash = begun;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return hash >>> 0;
}

/** The text's hash in eight lower-case hex digits. */
export const fnv = (text: string): string => hashOf(text).toString(16).padStart(8, "0");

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
