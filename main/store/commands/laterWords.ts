import type { Shot } from "../../../shared/records.ts";
import { copy, same } from "../../../shared/values.ts";

/** What the creator changes in a shot while the writer rewrites it: it is theirs, and stays. */

/** What the script lets them change, each with whatever belongs to it. */
const TOLD: readonly (readonly [keyof Shot, ...(keyof Shot)[]])[] = [
  ["description", "prompt", "characters", "place", "size"],
  ["characters"],
  ["place"],
  ["camera"],
  ["sound"],
  ["line", "lips"],
  ["durationSec"],
];

/** `read` is the shot as the writer read it, where that is known: with empty values for what its file lacks. */
export const changedSince = (read: Shot | undefined, now: Shot): (keyof Shot)[] =>
  read
    ? TOLD.filter(([told]) => !same(read[told] || undefined, now[told] || undefined)).flat()
    : [];

export function withLaterWords(rewritten: Shot, read: Shot | undefined, now: Shot): Shot {
  const theirs = changedSince(read, now).map((member) => [member, now[member]]);
  return copy({ ...rewritten, ...Object.fromEntries(theirs) });
}
