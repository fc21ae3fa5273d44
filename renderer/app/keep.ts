import { isRecord, own } from "../../shared/values.ts";

/** What each object that came in goes on as: none is compared twice. */
const settled = new WeakMap<object, unknown>();

/**
 * The next value, in which every part that reads as it did before is the same object as before: what shows it is not
 * drawn again. Neither value is written into.
 */
export function keep<T>(before: unknown, next: T): T;
export function keep(before: unknown, next: unknown): unknown {
  if (next === before || typeof next !== "object" || next === null) return next;
  const known = settled.get(next);
  if (known) return known;
  const kept = Array.isArray(next) ? keepList(before, next) : keepRecord(before, next);
  settled.set(next, kept);
  settled.set(kept, kept);
  return kept;
}

function keepList(before: unknown, next: readonly unknown[]): object {
  if (!Array.isArray(before)) return next;
  const records = new Map<unknown, unknown>();
  /** A record is found by its id: what comes in before it moves it. */
  const forerunner = (item: unknown, place: number): unknown => {
    if (!isRecord(item) || item.id === undefined) return before[place];
    if (records.size === 0) {
      for (const one of before) if (isRecord(one)) records.set(one.id, one);
    }
    return records.get(item.id);
  };
  const kept = next.map((item, place) =>
    item === before[place] ? item : keep(forerunner(item, place), item),
  );
  const isSame = kept.length === before.length && kept.every((item, i) => item === before[i]);
  return isSame ? before : kept;
}

function keepRecord(before: unknown, next: object): object {
  if (!isRecord(before)) return next;
  const members = Object.entries(next).map(
    ([key, member]) => [key, keep(own(before, key), member)] as const,
  );
  const isSame =
    members.length === Object.keys(before).length &&
    members.every(([key, member]) => Object.hasOwn(before, key) && before[key] === member);
  return isSame ? before : Object.fromEntries(members);
}
