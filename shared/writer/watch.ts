import { fnv } from "../fingerprint.ts";
import type { Shot, WatchFinding } from "../records.ts";
import { edited } from "../shots/edit.ts";

type Watched = Pick<Shot, "line" | "read" | "edit" | "lips">;

/** What the watch of a shot rests on beside its pictures: a finding no longer applies once this differs. */
export const watchFingerprint = ({ line, read, edit, lips }: Watched): string =>
  fnv(JSON.stringify([line, read, edit, lips]));

/**
 * Whether a finding's print is the shot's. One that was set back by hand is recorded otherwise than one that nobody
 * touched, and is still the same shot.
 */
export function isWatchedAs(shot: Watched, of: string | undefined): boolean {
  const { edit, ...untouched } = shot;
  const forms = edited(edit) ? [shot] : [untouched, { ...untouched, edit: {} }];
  return forms.some((form) => watchFingerprint(form) === of);
}

/** Whether somebody looks otherwise than in the cast's pictures. */
export const differs = ({ drift, aged }: WatchFinding): boolean => Boolean(drift || aged);
