import { typedNumber } from "../rules/typedNumber.ts";

/** How long a shot may be, as the creator writes it. */

export const LEAST_SECONDS = 0.5;
export const MOST_SECONDS = 30;

export const holdSeconds = (seconds: number): number =>
  Math.min(MOST_SECONDS, Math.max(LEAST_SECONDS, seconds));

/** To the half second. Null for what is no number. */
export function parseShotSeconds(text: string): number | null {
  const seconds = typedNumber(text);
  return seconds === null ? null : holdSeconds(Math.round(seconds * 2) / 2);
}
