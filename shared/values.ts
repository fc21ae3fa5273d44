/** Small operations on plain values that neither process's platform is needed for. */

/** A deep copy of a record, as its file would give it back: members without a value drop out. */
export const copy = <T>(record: T): T => JSON.parse(JSON.stringify(record));

type Removable<T> = { [K in keyof T]-?: object extends Pick<T, K> ? K : never }[keyof T];

/** Members that a record must have may be given anew; the others may also be taken away, by giving no value. */
export type Patch<T> = Partial<Omit<T, Removable<T>>> & {
  [K in Removable<T>]?: T[K] | undefined;
};

/** A copy of the record with the patch laid over it. */
export const patched = <T extends object>(record: T, patch: Patch<NoInfer<T>>): T =>
  JSON.parse(JSON.stringify({ ...record, ...patch }));

/** How many bytes a text takes in UTF-8. A lone surrogate counts as the replacement character that is written for it. */
export function utf8Length(text: string): number {
  let bytes = 0;
  for (const character of text) {
    const point = character.codePointAt(0) ?? 0;
    bytes += point < 0x80 ? 1 : point < 0x800 ? 2 : point < 0x10000 ? 3 : 4;
  }
  return bytes;
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  value !== null && typeof value === "object" && !Array.isArray(value);

/** Own members only: an id that comes from a file may be called "constructor". */
export const own = <T>(table: Readonly<Record<string, T>>, key: string): T | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined;

/**
 * Whether two JSON values are the same. A member without a value counts as absent: a record built in memory
 * may carry one, and no file ever does.
 */
export function same(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (a === null || b === null || typeof a !== "object" || typeof b !== "object") return false;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const members = Object.entries(a).filter(([, value]) => value !== undefined);
  const others = new Map(Object.entries(b).filter(([, value]) => value !== undefined));
  return (
    members.length === others.size &&
    members.every(([key, value]) => others.has(key) && same(value, others.get(key)))
  );
}

/** Seconds as records keep them: to a tenth. */
export const toTenth = (seconds: number): number => Math.round(seconds * 10) / 10;

/** Makes a value that is handed out more than once safe from its readers. Fails for one with more levels. */
export function freeze<T>(value: T, levels = Number.POSITIVE_INFINITY): T {
  if (value === null || typeof value !== "object" || Object.isFrozen(value)) return value;
  if (levels === 0) throw new Error("it is nested too deeply");
  // Without a list of the members: a folder has thousands of records.
  for (const name in value) {
    const member = value[name];
    if (typeof member === "object") freeze(member, levels - 1);
  }
  return Object.freeze(value);
}
