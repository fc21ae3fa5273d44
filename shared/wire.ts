/**
 * What travels between the window and the main process, as bytes. Not JSON: a member or an argument
 * that is there without a value means something else than one that is absent, and both arrive.
 */
import { Encoder } from "cbor-x";
import { isRecord } from "./values.ts";

// Without records the library writes plain maps, and compiles no code, which the window forbids.
const codec = new Encoder({ useRecords: false });

export function encode(value: unknown): Uint8Array {
  return codec.encode(value);
}

export function decode(bytes: Uint8Array): unknown {
  return codec.decode(bytes);
}

/** From the window: a call, and the number that its answer carries. */
export type Call = readonly [id: number, channel: string, args: readonly unknown[]];

/** From main: how a call ended, or an event on a channel. */
export type News =
  | readonly ["answer", id: number, value: unknown]
  | readonly ["refusal", id: number, message: string]
  | readonly ["event", channel: string, payload: unknown];

/*
 * Main tells the whole folder after every change, and nearly all of it is what it told before. So both ends of a socket
 * remember the last list of each name, and an item that was in it travels as its place there. Only frozen items do:
 * main's records are frozen through and through, and the same object is the same record.
 */

type Entry = number | readonly [item: unknown];

/** The value with its lists changed; nothing else of it is looked at. */
function withLists<Item>(
  value: unknown,
  change: (name: string, list: readonly Item[]) => readonly unknown[],
): unknown {
  const lists = isRecord(value)
    ? Object.entries(value).flatMap(([name, member]) =>
        Array.isArray(member) ? [[name, change(name, member)]] : [],
      )
    : [];
  return isRecord(value) && lists.length > 0 ? { ...value, ...Object.fromEntries(lists) } : value;
}

function placesOf(list: readonly unknown[]): Map<unknown, number> {
  const places = new Map<unknown, number>();
  list.forEach((item, place) => {
    if (typeof item === "object" && Object.isFrozen(item)) places.set(item, place);
  });
  return places;
}

/** Main's end. */
export function createNewsEncoder(): (news: News) => Uint8Array {
  const places = new Map<string, Map<unknown, number>>();
  return ([kind, of, value]) => {
    const lists = new Map<string, readonly unknown[]>();
    const told = withLists(value, (name, list) => {
      lists.set(name, list);
      const last = places.get(name);
      return list.map((item): Entry => last?.get(item) ?? [item]);
    });
    const bytes = encode([kind, of, told]);
    // Not before: the other end never hears of a value that can't be sent.
    for (const [name, list] of lists) places.set(name, placesOf(list));
    return bytes;
  };
}

/** The window's end. */
export function createNewsDecoder(): (bytes: Uint8Array) => News {
  const lists = new Map<string, readonly unknown[]>();
  return (bytes) => {
    const [kind, of, told] = decode(bytes) as News;
    const value = withLists<Entry>(told, (name, entries) => {
      const last = lists.get(name) ?? [];
      const list = entries.map((entry) => (typeof entry === "number" ? last[entry] : entry[0]));
      lists.set(name, list);
      // A list of its own: however the window sorts it, this one stays as main's.
      return [...list];
    });
    return [kind, of, value] as News;
  };
}
