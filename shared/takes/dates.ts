import type { Take } from "../records.ts";

/** The date of the next take: it is the newest also where the clock was set back, or another Mac's is ahead. */
export function dateAfter([newest]: readonly Take[], now: number): string {
  const latest = Date.parse(newest?.createdAt ?? "") || 0;
  const next = new Date(Math.max(now, latest + 1)).toISOString();
  // No later date is read as one.
  return next < "9" ? next : new Date(now).toISOString();
}

/** When it was really made. */
export const madeAt = ({ createdAt, finishedAt = createdAt }: Take): string =>
  createdAt < finishedAt ? createdAt : finishedAt;
