import type { Shot } from "../../../shared/records.ts";
import { copy, same } from "../../../shared/values.ts";
import { sameWords } from "./carried.ts";

/** What the creator changes in shots while the writer rewrites them: it is theirs, and stays. */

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

const changedSince = (read: Shot, now: Shot): (keyof Shot)[] =>
  TOLD.filter(([told]) => !same(read[told], now[told])).flat();

function withMembers(shot: Shot, now: Shot, members: readonly (keyof Shot)[]): Shot {
  const theirs = Object.fromEntries(members.map((member) => [member, now[member]]));
  const whole: Shot = copy({ ...shot, ...theirs });
  return sameWords(now, whole) ? { ...whole, durationSec: now.durationSec } : whole;
}

export interface LaterWords {
  /** The rewritten shot with the changes that go into it. */
  into(shot: Shot): Shot;
  /** The ids of the shots for whose changes the rewrite has no place. */
  left: ReadonlySet<string>;
}

/** `read` are the shots as the writer read them, `now` as they are, and `rewritten` those that take their places. */
export function laterWords(
  rewritten: readonly Shot[],
  read: readonly Shot[],
  now: readonly Shot[],
): LaterWords {
  const changed = new Map<string, Shot>();
  const left = new Set<string>();
  for (const before of read) {
    const shot = now.find(({ id }) => id === before.id);
    const members = shot ? changedSince(before, shot) : [];
    if (!shot || members.length === 0) continue;
    // The writer may have moved it, by a new shot before it.
    const inPlace = rewritten.find(({ id }) => id === shot.id);
    const asRead = [inPlace, ...rewritten].find((one) => one?.description === before.description);
    const target = asRead ?? inPlace;
    if (target) {
      changed.set(target.id, withMembers(changed.get(target.id) ?? target, shot, members));
    } else left.add(shot.id);
  }
  return { into: (shot) => changed.get(shot.id) ?? shot, left };
}
