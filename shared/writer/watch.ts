import { fnv } from "../fingerprint.ts";
import type { Shot, WatchFinding } from "../records.ts";
import { edited } from "../shots/edit.ts";
import { lineText } from "../shots/freshness.ts";

type Watched = Pick<Shot, "line" | "read" | "edit" | "lips">;

const printOf = (line: Shot["line"], edit: Shot["edit"], { read, lips }: Watched): string =>
  fnv(JSON.stringify([line, read, edit, lips]));

/** A line that nobody has written yet is none. */
const written = (shot: Watched): Shot["line"] => (lineText(shot) ? shot.line : undefined);

/** What the watch of a shot rests on beside its pictures: a finding no longer applies once this differs. */
export const watchFingerprint = (shot: Watched): string => printOf(written(shot), shot.edit, shot);

/**
 * Whether a finding's print is the shot's. One that was set back by hand is recorded otherwise than one that nobody
 * touched, and is still the same shot. Earlier prints hold a line without words as it stands.
 */
export function isWatchedAs(shot: Watched, of: string | undefined): boolean {
  const edits = edited(shot.edit) ? [shot.edit] : [undefined, {}];
  return [written(shot), shot.line].some((line) =>
    edits.some((edit) => printOf(line, edit, shot) === of),
  );
}

/** Whether somebody looks otherwise than in the cast's pictures. */
export const differs = ({ drift, aged }: WatchFinding): boolean => Boolean(drift || aged);
