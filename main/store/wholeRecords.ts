import type { Character, Production, Sequence, Shot, Show, Take } from "../../shared/records.ts";
import { freeze, isRecord } from "../../shared/values.ts";

/**
 * Records as whoever is told of a folder takes them to be. Somebody's edit by hand, or an older desk, may have left
 * members out: they read as empty. The files keep what they hold, and a change is judged by that.
 */

const kindOf = (value: unknown): string =>
  Array.isArray(value) ? "list" : value === null ? "nothing" : typeof value;

/** The record, with each member of `empty` that it lacks or has as something else. */
function filled<T extends object>(record: T, empty: Partial<T>): T {
  const lacking = Object.entries(empty).filter(
    ([name, value]) => kindOf(Reflect.get(record, name)) !== kindOf(value),
  );
  return lacking.length === 0 ? record : { ...record, ...Object.fromEntries(lacking) };
}

const eachFilled = <T extends object>(records: readonly T[], empty: Partial<T>): T[] =>
  records.filter(isRecord).map((record: T) => filled(record, empty));

const NO_SHOT: Partial<Shot> = {
  description: "",
  prompt: "",
  camera: "",
  durationSec: 0,
  characters: [],
  takes: [],
};
const NO_SEQUENCE: Partial<Sequence> = { title: "", summary: "", shots: [] };
const NO_PRODUCTION: Partial<Production> = {
  title: "",
  logline: "",
  sequences: [],
  brief: { audience: "", centralPoint: "", format: "", tone: "", lengthSec: 0 },
};
const NO_CHARACTER: Partial<Character> = { name: "", role: "", look: "", personality: "" };
const NO_TAKE: Partial<Take> = { model: "", prompt: "", presets: {}, params: {}, references: [] };
const NO_SHOW: Partial<Show> = { title: "", logline: "", idea: "", plan: [], places: [] };

const filledShot = (shot: Shot): Shot =>
  isRecord(shot.line) ? { ...shot, line: filled(shot.line, { text: "" }) } : shot;

function filledProduction(production: Production): Production {
  const { sequences, watch, ...others } = filled(production, NO_PRODUCTION);
  return {
    ...others,
    ...(watch && { watch: filled(watch, { shots: [] }) }),
    sequences: eachFilled(sequences, NO_SEQUENCE).map((sequence) => ({
      ...sequence,
      shots: eachFilled(sequence.shots, NO_SHOT).map(filledShot),
    })),
  };
}

/** What is searched as text. */
const TAKE_WORDS = ["error", "said"] as const;

function filledTake(take: Take): Take {
  const whole = filled(take, NO_TAKE);
  const labelled = filled(whole, { modelLabel: whole.model });
  const odd = TAKE_WORDS.filter((name) => !["string", "undefined"].includes(typeof take[name]));
  return odd.length === 0
    ? labelled
    : { ...labelled, ...Object.fromEntries(odd.map((name) => [name, undefined])) };
}

function filledShow(show: Show): Show {
  const { plan, places, ...others } = filled(show, NO_SHOW);
  return {
    ...others,
    plan: eachFilled(plan, { title: "", summary: "" }),
    places: eachFilled(places, { name: "", look: "" }),
  };
}

/** A record is looked at once. Read again it is the same frozen object, which the window is not sent anew. */
function once<T extends object>(whole: (record: T) => T): (record: T) => T {
  const known = new WeakMap<T, T>();
  return (record) => {
    const read = known.get(record) ?? freeze(whole(record));
    known.set(record, read);
    return read;
  };
}

/** The project's own file is read anew each time, and its show with it. */
export const wholeShow = (show: Show): Show => freeze(filledShow(show));
export const wholeCharacter = once((character: Character) => filled(character, NO_CHARACTER));
export const wholeProduction = once(filledProduction);
export const wholeTake = once(filledTake);
