import type { Take } from "../records.ts";

/** When takes are made. Their dates are compared as texts. */

/** As the desk writes it, else none: the year 10000 would come before 2027. */
export function wholeDate(date: unknown): string {
  const time = typeof date === "string" ? Date.parse(date) : Number.NaN;
  const written = Number.isNaN(time) ? "" : new Date(time).toISOString();
  return /^[0-8]/.test(written) ? written : "";
}

/**
 * The date of the next take, where `newest` is the first: the one that its creator waits for is the newest, also where the
 * clock was set back, or another Mac's is ahead.
 */
export function dateAfter([newest]: readonly Take[], now: number): string {
  const latest = Date.parse(newest?.createdAt ?? "") || 0;
  // One at the very end of what reads leaves no later date: it is to spoil no other slot than its own.
  return (
    wholeDate(new Date(Math.max(now, latest + 1)).toISOString()) || new Date(now).toISOString()
  );
}

/** The date of one that was made after a take from ahead of the clock is ahead, too. */
export const madeAt = ({ createdAt, finishedAt = createdAt }: Take): string =>
  createdAt < finishedAt ? createdAt : finishedAt;
