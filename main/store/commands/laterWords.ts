import type { Character, KnownNames, Shot, Show } from "../../../shared/records.ts";
import { copy, own, same } from "../../../shared/values.ts";
import { wholeShot } from "../wholeRecords.ts";
import type { CommandState } from "./command.ts";
import { requireShow } from "./lookUps.ts";
import { placeFinder } from "./names.ts";

/** What the creator changes between the writer's reading and the landing of the answer: it is theirs, and stays. */

/* The words of a shot */

/** What the writer writes and they may change, each with whatever belongs to it. */
const TOLD = [
  ["description", "prompt", "characters", "place", "size"],
  ["characters"],
  ["place"],
  ["camera"],
  ["sound"],
  ["line", "lips"],
  ["lips"],
  ["durationSec"],
] as const satisfies readonly (readonly [keyof Shot, ...(keyof Shot)[]])[];

export type Told = (typeof TOLD)[number][number];

/** `read` is the shot as the writer read it, where that is known: whole, whatever its file lacks. */
export function changedSince(read: Shot | undefined, now: Shot): (keyof Shot)[] {
  if (!read) return [];
  const whole = wholeShot(now);
  return TOLD.filter(([told]) => !same(read[told] || undefined, whole[told] || undefined)).flat();
}

export function withLaterWords(rewritten: Shot, read: Shot | undefined, now: Shot): Shot {
  const theirs = changedSince(read, now).map((member) => [member, now[member]]);
  return copy({ ...rewritten, ...Object.fromEntries(theirs) });
}

/* Names */

/** What the writer is asked to write, as the creator calls it. */
const titleOf = ({ format, title, plan }: Show, n: number): string | undefined =>
  format === "film" ? title : plan.find((beat) => beat.n === n)?.title;

/** `n` is the episode that is written, if one is. */
export function knownNames(show: Show, characters: readonly Character[], n?: number): KnownNames {
  const title = n === undefined ? undefined : titleOf(show, n);
  return {
    names: Object.fromEntries([...characters, ...show.places].map(({ id, name }) => [id, name])),
    ...(title !== undefined && { title }),
  };
}

/** The title that the creator gave an episode or a film since. */
export function laterTitle(
  show: Show,
  n: number,
  known: KnownNames | undefined,
): string | undefined {
  const title = titleOf(show, n);
  return known?.title !== undefined && title !== known.title ? title : undefined;
}

/** The folder with its cast and places by the names that an answer has for them, also in the plan. */
export function asKnown(state: CommandState, known: KnownNames | undefined): CommandState {
  const names = known?.names ?? {};
  const show = requireShow(state);
  const named = <T extends { id: string; name: string }>(one: T): T => ({
    ...one,
    name: own(names, one.id) ?? one.name,
  });
  const placeNamed = placeFinder(show.places);
  const plan = show.plan.map((beat) => {
    const place = placeNamed(beat.place);
    return place ? { ...beat, place: named(place).name } : beat;
  });
  return {
    ...state,
    characters: () => state.characters().map(named),
    file: () => ({ ...state.file(), show: { ...show, plan, places: show.places.map(named) } }),
  };
}
