import type { Production, Sequence, Shot } from "../records.ts";
import { toTenth } from "../values.ts";

/** The scenes of a film, and the parts into which the creator splits them. */

/** A production's file may have been edited by hand: only what is there counts. */
type Filmed = { brief?: Pick<Production["brief"], "format">; sequences?: Sequence[] };

const shotsOf = ({ shots }: Partial<Pick<Sequence, "shots">>): Shot[] => shots ?? [];

export interface PlaceInScenes {
  scenes: Sequence[];
  /** The index of the shot's scene, and of the shot in it. */
  scene: number;
  index: number;
}

/** Those of a film's sequences that are scenes. A film that is one untimed sequence has none. */
export function filmScenes(production: Filmed): Sequence[] {
  if (production.brief?.format !== "film") return [];
  const scenes = (production.sequences ?? []).filter((sequence) => !sequence.role);
  return scenes.length > 1 || scenes.some((scene) => scene.seconds != null) ? scenes : [];
}

export const secondsOf = (shots: readonly Pick<Shot, "durationSec">[]): number =>
  toTenth(shots.reduce((sum, { durationSec = 0 }) => sum + durationSec, 0));

export function placeInScenes(
  production: Filmed,
  shotId: string,
): PlaceInScenes | "no_scenes" | "unknown_shot" {
  const scenes = filmScenes(production);
  if (scenes.length === 0) return "no_scenes";
  for (const [scene, sequence] of scenes.entries()) {
    const index = shotsOf(sequence).findIndex((shot) => shot.id === shotId);
    if (index >= 0) return { scenes, scene, index };
  }
  return "unknown_shot";
}

/** Why no new part of the scene can start at the shot. */
export function cannotSplit(production: Filmed, shotId: string) {
  const place = placeInScenes(production, shotId);
  if (typeof place === "string") return place;
  return place.index === 0 ? "scene_starts_here" : undefined;
}

/** Why the shot's scene cannot be joined to the one before: only a part that was split off goes back. */
export function cannotJoin(production: Filmed, shotId: string) {
  const place = placeInScenes(production, shotId);
  if (typeof place === "string") return place;
  return place.scene > 0 && place.scenes[place.scene]?.split ? undefined : "scene_planned";
}

/** The planned scene keeps its title; its parts read "(2)", "(3)" and so on. */
export function partTitles(sequences: readonly Sequence[]): Sequence[] {
  let base: string | undefined;
  let part = 1;
  return sequences.map((sequence) => {
    if (sequence.role) return sequence;
    if (!sequence.split || base === undefined) {
      base = sequence.title;
      part = 1;
      return sequence;
    }
    part++;
    return { ...sequence, title: `${base} (${part})` };
  });
}

const isEmptyPart = (sequence: Sequence): boolean =>
  sequence.split === true && !sequence.role && shotsOf(sequence).length === 0;

/** A part whose last shot went away goes with it. */
export const withoutEmptySplits = (sequences: readonly Sequence[]): Sequence[] =>
  sequences.some(isEmptyPart)
    ? partTitles(sequences.filter((sequence) => !isEmptyPart(sequence)))
    : [...sequences];

/** The scenes as the plan has them, each with the shots of its parts. */
export function asPlanned(sequences: readonly Sequence[]): Sequence[] {
  const planned: Sequence[] = [];
  for (const sequence of sequences) {
    const scene = planned.at(-1);
    if (sequence.split && !sequence.role && scene && !scene.role) {
      planned[planned.length - 1] = joined(scene, sequence);
    } else {
      const { split: _, ...whole } = sequence;
      planned.push(whole);
    }
  }
  return planned;
}

function joined(scene: Sequence, part: Sequence): Sequence {
  const shots = [...shotsOf(scene), ...shotsOf(part)];
  return scene.seconds != null && part.seconds != null
    ? { ...scene, shots, seconds: toTenth(scene.seconds + part.seconds) }
    : { ...scene, shots };
}
