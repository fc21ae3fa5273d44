import type { Character, Production, Shot, Show } from "../../../shared/records.ts";
import { patched, same } from "../../../shared/values.ts";
import { withLists } from "./handEdited.ts";

/**
 * What comes to the records while the creator does other things: takes that land, their first picks, an episode's first
 * music and its movie, the name that a film shares with its show, the verdict on the show's designs.
 */

/** How the records of one kind take up what came. */
export interface Arrivals<T> {
  /** The record with all that came to it between what a change left there and what is there now. */
  added(record: T, left: T, now: T): T;
  /** Without what every landing writes anew. */
  settled(record: T): unknown;
  /** Whether the record has no place for something that came. */
  loses?(record: T, left: T, now: T): boolean;
}

/** Whether nobody worked on a record since a change left it so. */
export const onlyArrived = <T>({ added, settled }: Arrivals<T>, left: T, now: T): boolean =>
  same(settled(added(left, left, now)), settled(now));

/* An episode */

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

function withArrived(record: Production, leftThen: Production, nowHeld: Production): Production {
  const left = shotsOf(withLists(leftThen));
  const now = shotsOf(withLists(nowHeld));
  const { cut, ...rest } = withLists(record);
  const newest = <T>(member: (one: Production) => T): T =>
    member(member(nowHeld) === member(leftThen) ? record : nowHeld);
  const movie = newest((one) => one.cut);
  const hadMusic = [record, leftThen].some(({ sound }) => sound?.music !== undefined);
  const music = hadMusic ? undefined : nowHeld.sound?.music;
  return {
    ...rest,
    ...(nowHeld.brief?.format === "film" && {
      title: newest((one) => one.title),
      logline: newest((one) => one.logline),
    }),
    ...(movie !== undefined && { cut: movie }),
    ...(music !== undefined && { sound: { ...rest.sound, music } }),
    sequences: rest.sequences.map((sequence) => ({
      ...sequence,
      shots: sequence.shots.map((shot) => {
        const [then, today] = [left.get(shot.id), now.get(shot.id)];
        return then && today ? withArrivals(shot, then, today) : shot;
      }),
    })),
  };
}

/** Whether a shot that got takes since would go with the change. */
function losesTakes(record: Production, left: Production, now: Production): boolean {
  const kept = shotsOf(withLists(record));
  const then = shotsOf(withLists(left));
  return [...shotsOf(withLists(now))].some(([id, shot]) => {
    const before = then.get(id);
    return before && !kept.has(id) && newTakes(before, shot).length > 0;
  });
}

export const toProduction: Arrivals<Production> = {
  added: withArrived,
  loses: losesTakes,
  settled(production) {
    const { sequences, ...record } = withLists(production);
    const shotsSettled = sequences.map((sequence) => ({
      ...sequence,
      shots: sequence.shots.map((shot) => ({ ...shot, status: "" })),
    }));
    return { ...record, updatedAt: "", sequences: shotsSettled };
  },
};

/* The show's design */

/** A place that stood empty, and that a picture filled since. */
const filled = (
  picture: string | undefined,
  left: string | undefined,
  now: string | undefined,
): string | undefined => (picture || left ? picture : now);

export const toCharacter: Arrivals<Character> = {
  added(character, left, now) {
    const [images = [], then = [], today = []] = [character.images, left.images, now.images];
    const all = Array.from({ length: Math.max(images.length, today.length) }, (_, slot) =>
      filled(images[slot], then[slot], today[slot]),
    );
    const last = all.findLastIndex(Boolean);
    return { ...character, images: all.slice(0, last + 1).map((path) => path ?? "") };
  },
  settled: (character) => ({ ...character, updatedAt: "" }),
};

export const toShow: Arrivals<Show> = {
  added(show, left, now) {
    const pictureIn = ({ places = [] }: Show, placeId: string) =>
      places.find(({ id }) => id === placeId)?.picture;
    const places = (show.places ?? []).map((place) => {
      const picture = filled(place.picture, pictureIn(left, place.id), pictureIn(now, place.id));
      return patched(place, { picture });
    });
    const isJudged = !same(left.originality, now.originality);
    return patched(show, {
      places,
      look: filled(show.look, left.look, now.look),
      ...(isJudged && { originality: now.originality }),
    });
  },
  settled: (show) => show,
};
