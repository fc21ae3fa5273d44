import * as v from "valibot";
import { isRecord } from "./values.ts";

/**
 * The vocabulary in which the rules of records and payloads are written. A rule is asked for its verdict only:
 * what goes on is the value that came in, with the members that it may carry without a value.
 */

export type Rule = v.GenericSchema;

const TEXT_MAX = 100_000;

/** A text of at most `most` UTF-16 code units; the empty text passes. */
export const textOf = (most: number) => v.pipe(v.string(), v.maxLength(most));
export const text = textOf(TEXT_MAX);
/** A text of any length. */
export const anyText = v.string();
export const anyNumber = v.number();

/** A text of that form. */
export const matching = (form: RegExp) => v.pipe(v.string(), v.regex(form));

const RECORD_ID = /^[a-z]+_[a-z0-9]+$/i;
export const recordId = matching(RECORD_ID);
export const isRecordId = (value: string): boolean => RECORD_ID.test(value);

/** A finite number of at least 0. */
export const amount = v.pipe(v.number(), v.finite(), v.minValue(0));
export const amountOf = (least: number, most: number) =>
  v.pipe(v.number(), v.finite(), v.minValue(least), v.maxValue(most));
export const wholeOf = (least: number, most = Number.MAX_SAFE_INTEGER) =>
  v.pipe(v.number(), v.integer(), v.minValue(least), v.maxValue(most));
export const count = wholeOf(1);

export const flag = v.boolean();
export const modelKey = v.pipe(v.string(), v.minLength(1), v.maxLength(300));
export const optionalModel = v.optional(textOf(300));
export const pick = v.picklist;
export const listOf = <const Item extends Rule>(item: Item, most = Number.POSITIVE_INFINITY) =>
  v.pipe(v.array(item), v.maxLength(most));

export const hex = (digits: number) => matching(new RegExp(`^[0-9a-f]{${digits}}$`));

export const either = v.union;
export const maybe = v.optional;
/** For a patch of what a record must have: the member may be left out, but not emptied. */
export const ifGiven = v.exactOptional;
export const orNull = v.nullable;

/** The rules of a record that may have these members, none forgotten. */
export type RulesOf<T> = { readonly [Member in keyof T]-?: Rule };

// To the library a list is an object too, and one without members passes where all of them are optional.
const record = v.custom<object>(isRecord);

/** Refuses members that it does not name. */
export const closed = <const Members extends v.ObjectEntries>(members: Members) =>
  v.pipe(record, v.strictObject(members));
/** Lets members through that it does not name. */
export const open = <const Members extends v.ObjectEntries>(members: Members) =>
  v.pipe(record, v.looseObject(members));

/** A record whose members have names of their own, and values of one kind. */
export const tableOf = <const Item extends Rule>(item: Item) =>
  v.pipe(record, v.record(v.string(), item));

export const fits = (rule: Rule, value: unknown): boolean => v.is(rule, value);
