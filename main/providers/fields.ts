import { isRecord } from "../../shared/values.ts";
import type { Media } from "./contracts.ts";

/** How the fields of requests and answers are written and read. No answer is taken at its word. */

/** A service's answer, or a record in it: nothing is known of its members. */
export type Fields = Readonly<Record<string, unknown>>;

export const isFields = (value: unknown): value is Fields =>
  typeof value === "object" && value !== null;

/** A record inside an answer; one without members when there is none. */
export const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {});

/** The records of a list, without its other members. */
export const objects = (value: unknown): Fields[] =>
  Array.isArray(value) ? value.filter(isRecord) : [];

export const num = (value: unknown): number | undefined =>
  typeof value === "number" && Number.isFinite(value) ? value : undefined;

export const text = (value: unknown): string | undefined =>
  typeof value === "string" && value !== "" ? value : undefined;

/** The texts of a list, without its other members. */
export const texts = (value: unknown): string[] | undefined =>
  Array.isArray(value) ? value.filter((each) => typeof each === "string") : undefined;

/** The `cost` that a service reports in a record, in USD: a negative one would make the take's own record unreadable. */
export function costOf(reported: unknown): number | undefined {
  const cost = num(fieldsOf(reported).cost);
  return cost !== undefined && cost >= 0 ? cost : undefined;
}

export const dataUri = ({ data, mediaType }: Media): string =>
  `data:${mediaType};base64,${Buffer.from(data.buffer, data.byteOffset, data.byteLength).toString("base64")}`;

/** A medium as it comes within an answer: some services write it as a data address. */
export const mediumIn = (base64: string): Uint8Array =>
  Buffer.from(base64.slice(base64.indexOf(",") + 1), "base64");
