import type { Production, Shot } from "../../../shared/records.ts";
import { same } from "../../../shared/values.ts";
import { withLists } from "./handEdited.ts";

/** What comes to a production while the creator does other things: takes that land, their first picks, its movie. */

/** The shot with a take that landed for it. */
export function withTake(shot: Shot, takeId: string): Shot {
  const waited = shot.status === "planned" || shot.status === "generating";
  return {
    ...shot,
    takes: shot.takes.includes(takeId) ? shot.takes : [...shot.takes, takeId],
    status: waited ? "review" : shot.status,
  };
}

/** The slots that a landed take fills by itself, each with what tells that it is current. */
const SLOTS = [
  ["picture", "pictureOf"],
  ["read", "readOf"],
  ["selectedTake", undefined],
] as const;

const newTakes = (left: Shot, now: Shot): string[] =>
  now.takes.filter((id) => !left.takes.includes(id));

function withArrivals(shot: Shot, left: Shot, now: Shot): Shot {
  const next = newTakes(left, now).reduce(withTake, shot);
  const filled = SLOTS.filter(([slot]) => !left[slot] && now[slot] && !shot[slot]);
  if (filled.length === 0) return next;
  const members = filled.flatMap(([slot, print]) => [
    [slot, now[slot]],
    ...(print && now[print] ? [[print, now[print]]] : []),
  ]);
  const chosen = filled.some(([slot]) => slot === "selectedTake");
  return { ...next, ...Object.fromEntries(members), ...(chosen && { status: "selected" }) };
}

const shotsOf = ({ sequences }: Production): Map<string, Shot> =>
  new Map(sequences.flatMap(({ shots }) => shots.map((shot) => [shot.id, shot])));

/** The record with all that came to it between what a change left there and what is there now. */
export function withArrived(
  record: Production,
  leftThen: Production,
  nowHeld: Production,
): Production {
  const left = shotsOf(withLists(leftThen));
  const now = shotsOf(withLists(nowHeld));
  const { cut, ...rest } = withLists(record);
  const movie = nowHeld.cut === leftThen.cut ? cut : nowHeld.cut;
  return {
    ...rest,
    ...(movie !== undefined && { cut: movie }),
    sequences: rest.sequences.map((sequence) => ({
      ...sequence,
      shots: sequence.shots.map((shot) => {
        const [then, today] = [left.get(shot.id), now.get(shot.id)];
        return then && today ? withArrivals(shot, then, today) : shot;
      }),
    })),
  };
}

/** Without what every landing writes anew. */
const settled = (production: Production) => ({
  ...production,
  updatedAt: "",
  sequences: production.sequences.map((sequence) => ({
    ...sequence,
    shots: sequence.shots.map((shot) => ({ ...shot, status: "" })),
  })),
});

/** Whether nobody worked on a production since a change left it so. */
export const onlyArrived = (left: Production, now: Production): boolean =>
  same(settled(withArrived(left, left, now)), settled(withLists(now)));

/** Whether a shot that got takes since would go with the change. */
export function losesTakes(record: Production | null, left: Production, now: Production): boolean {
  const kept = record ? shotsOf(withLists(record)) : new Map();
  const then = shotsOf(withLists(left));
  return [...shotsOf(withLists(now))].some(([id, shot]) => {
    const before = then.get(id);
    return before && !kept.has(id) && newTakes(before, shot).length > 0;
  });
}
