import type { Sequence, Shot } from "../../../shared/records.ts";

/** What a rewrite keeps of the shots that it replaces: the creator's takes and choices. */

const CARRIED = [
  "picture",
  "pictureOf",
  "lastPicture",
  "read",
  "readOf",
  "selectedTake",
  "edit",
  "lips",
  "still",
  "model",
  "attached",
] as const satisfies readonly (keyof Shot)[];

export const sameWords = (a: Shot, b: Shot): boolean =>
  a.description === b.description && a.camera === b.camera && a.line?.text === b.line?.text;

/** The rewritten shot in the place of the old one. Its picture and read may be out of date: their prints tell. */
export function carried(old: Shot | undefined, next: Shot): Shot {
  if (!old) return next;
  const kept = Object.fromEntries(
    CARRIED.filter((member) => old[member] !== undefined).map((member) => [member, old[member]]),
  );
  return {
    ...next,
    ...kept,
    id: old.id,
    takes: old.takes,
    status: old.status,
    durationSec: sameWords(old, next) ? old.durationSec : next.durationSec,
  };
}

/**
 * Lays rewritten sequences on the shots as the writer had read them: scene by scene where both are told in scenes,
 * else through the whole episode.
 */
export function carriedOver(
  read: readonly (readonly (Shot | undefined)[])[],
  rewritten: readonly Sequence[],
  inScenes: boolean,
): Sequence[] {
  const byScene = inScenes && read.length > 1;
  const through = read.flat();
  let at = 0;
  return rewritten.map((sequence, scene) => ({
    ...sequence,
    shots: sequence.shots.map((shot, i) =>
      carried(byScene ? read[scene]?.[i] : through[at++], shot),
    ),
  }));
}

/** The shots by their ids when the run was planned. One that was removed since leaves its position empty. */
export function shotsRead(
  sequences: readonly Sequence[],
  planned: readonly (readonly string[])[] | undefined,
): (Shot | undefined)[][] {
  if (!planned) return sequences.map(({ shots }) => shots);
  const now = new Map(sequences.flatMap(({ shots }) => shots).map((shot) => [shot.id, shot]));
  return planned.map((ids) => ids.map((id) => now.get(id)));
}

/** Puts the shots that the creator added since the run was planned back behind the shots that they follow. */
export function withAdded(
  rewritten: readonly Sequence[],
  sequences: readonly Sequence[],
  planned: readonly (readonly string[])[] | undefined,
): Sequence[] {
  const whole = rewritten.map((sequence) => ({ ...sequence, shots: [...sequence.shots] }));
  if (!planned) return whole;
  const read = new Set(planned.flat());
  const behind = (id: string) => {
    const shots = whole.map((one) => one.shots).find((some) => some.some((shot) => shot.id === id));
    return shots && { shots, index: shots.findIndex((shot) => shot.id === id) + 1 };
  };
  sequences.forEach(({ shots }, scene) => {
    let place = { shots: (whole[scene] ?? whole.at(-1))?.shots ?? [], index: 0 };
    for (const shot of shots) {
      if (!read.has(shot.id)) place.shots.splice(place.index, 0, shot);
      place = behind(shot.id) ?? place;
    }
  });
  return whole;
}
