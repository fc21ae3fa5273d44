import { isRecord, own } from "../../../shared/values.ts";
import { promptBytes } from "../../../shared/writer/measures.ts";
import { MOST } from "../../../shared/writer/most.ts";
import type { Fields } from "../../providers/fields.ts";
import type { AnswerRead } from "../types.ts";
import { readAnswerJson } from "./json.ts";

/** The rules of an answer's members. Each is given the value and its path, which the creator reads where it fails. */

class InvalidAnswer extends Error {
  readonly field: string;

  constructor(field: string) {
    super(field);
    this.field = field;
  }
}

export function fail(field: string): never {
  throw new InvalidAnswer(field);
}

/** Reads the answer of one task by the rules for its members. */
export function read<Answer>(
  text: string,
  answerOf: (answer: Fields) => Answer,
): AnswerRead<Answer> {
  let value: unknown;
  try {
    value = readAnswerJson(text);
  } catch {
    return { ok: false, code: "invalid_json", field: "" };
  }
  try {
    return { ok: true, answer: answerOf(object(value, "answer")) };
  } catch (error) {
    if (!(error instanceof InvalidAnswer)) throw error;
    return { ok: false, code: "invalid_answer", field: error.field };
  }
}

export const object = (value: unknown, field: string): Fields =>
  isRecord(value) ? value : fail(field);

export const list = (value: unknown, field: string, most: number): unknown[] =>
  Array.isArray(value) && value.length <= most ? value : fail(field);

/** Whether the writer filled in the shape that it was shown with nothing. */
export const isUnfilled = (value: unknown): boolean =>
  isRecord(value) ? Object.values(value).every((member) => !member) : !value;

/** The members of a list that tell something. */
export const filledIn = (value: unknown, field: string, most: number): unknown[] =>
  list(value, field, most).filter((member) => !isUnfilled(member));

/** What the rule reads; nothing where the member is left out. */
export const given = <Read>(value: unknown, rule: (value: unknown) => Read): Read | undefined =>
  value == null ? undefined : rule(value);

export const string = (value: unknown, field: string): string =>
  typeof value === "string" ? value.trim() : fail(field);

export const optional = (value: unknown, field: string): string | undefined =>
  given(value, (text) => string(text, field));

export const required = (value: unknown, field: string): string =>
  string(value, field) || fail(field);

export function nameField(value: unknown, field: string): string {
  const name = required(value, field);
  return promptBytes(name) <= MOST.nameBytes ? name : fail(field);
}

export const optionalName = (value: unknown, field: string): string | undefined =>
  optional(value, field) && nameField(value, field);

const FLAGS: Readonly<Record<string, boolean>> = { true: true, yes: true, false: false, no: false };

/** Flags also come as text, an empty one where none is meant. */
export const flag = (value: unknown, field: string): boolean | undefined =>
  given(value === "" ? undefined : value, (answer) =>
    typeof answer === "boolean"
      ? answer
      : (own(FLAGS, string(answer, field).toLowerCase()) ?? fail(field)),
  );

/** Numbers also come as text, as "3" or "3,5". What "1,200" is, nobody knows. */
export function asNumber(value: unknown): number | undefined {
  const isText = typeof value === "string" && value.trim() !== "";
  const number = isText ? Number(value.trim().replace(/,(?=\d{1,2}$)/, ".")) : value;
  return typeof number === "number" && Number.isFinite(number) ? number : undefined;
}

export function positiveInteger(value: unknown, field: string): number {
  const number = asNumber(value) ?? 0;
  return Number.isInteger(number) && number >= 1 ? number : fail(field);
}

/** As text, seconds may have their unit. */
export const secondsIn = (value: unknown, field: string): number =>
  asNumber(
    typeof value === "string" ? value.trim().replace(/^([\d.,]+)\s*s\p{L}*\.?$/iu, "$1") : value,
  ) ?? fail(field);

/** A plan may leave its seconds to the writer, also by the 0 that the answer's shape shows. */
export function secondsField(value: unknown, field: string): number | undefined {
  const seconds = secondsIn(value || 0, field);
  return seconds >= 0 ? seconds || undefined : fail(field);
}
