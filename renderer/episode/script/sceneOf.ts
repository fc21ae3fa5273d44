import type { Production, Sequence } from "../../../shared/records.ts";
import { filmScenes, placeInScenes } from "../../../shared/show/scenes.ts";

/** A film's scene with its number, which counts those without shots too. */
export interface NumberedScene {
  n: number;
  scene: Sequence;
}

export function sceneOfShot(production: Production, shotId: string): NumberedScene | undefined {
  const place = placeInScenes(production, shotId);
  if (typeof place === "string") return undefined;
  const scene = place.scenes[place.scene];
  return scene && { n: place.scene + 1, scene };
}

/** The scenes that have shots, each by its first one. */
export const scenesByFirstShot = (production: Production): ReadonlyMap<string, NumberedScene> =>
  new Map(
    filmScenes(production).flatMap((scene, at) => {
      const [first] = scene.shots;
      return first ? [[first.id, { n: at + 1, scene }] as const] : [];
    }),
  );
