import type { PlanBeat } from "../../shared/records.ts";
import { filmTemplate, fitScenes } from "../../shared/show/film.ts";
import { FORMATS } from "../../shared/show/formats.ts";
import { fitted } from "./lengths.ts";
import { FILM, type Shot, storyOf } from "./stories.ts";

/** The film, scene by scene: in two, or in four where it is longer. */

const SCENES = FILM.scenes.map(({ shots }) => shots);
const HALVES = FILM.scenes.flatMap(({ shots, mayDivideAfter }) => [
  shots.slice(0, mayDivideAfter),
  shots.slice(mayDivideAfter),
]);

export function filmPlan(targetSec: number): PlanBeat[] {
  const { scenes, storySec } = filmTemplate(targetSec);
  return fitScenes(scenes[0] > FILM.plan.length ? FILM.fourScenes : FILM.plan, storySec);
}

/** The creator may have planned other scenes: then the shots are shared out among them. */
function sharedOut(count: number): Shot[][] {
  const told = [SCENES, HALVES].find(({ length }) => length === count);
  if (told) return told;
  const shots = SCENES.flat();
  const from = (scene: number) => Math.floor((scene * shots.length) / count);
  return Array.from({ length: count }, (_, i) => shots.slice(from(i), from(i + 1)));
}

/** What the rock looks like at that hour, without a word. */
function around(shots: readonly Shot[]): Shot[] {
  const isNight = shots.at(0)?.still.endsWith("-night") ?? false;
  return storyOf("film")
    .usual.filter(({ still }) => still.endsWith("-night") === isNight)
    .map(({ lines: _, ...shot }) => shot);
}

/** `again` is the film after a note: without what can go. */
export const filmScenes = (
  plan: readonly Pick<PlanBeat, "n" | "seconds">[],
  targetSec: number,
  again = false,
) =>
  sharedOut(plan.length).map((scene, i) => {
    const { n = i + 1, seconds = targetSec / plan.length } = plan[i] ?? {};
    const shots = again ? scene.filter(({ canGo }) => !canGo) : scene;
    const more = { at: Math.ceil(shots.length / 2), round: () => around(scene) };
    return {
      n,
      axis: FILM.scenes[0]?.axis,
      shots: fitted(shots, seconds, FORMATS.film.shotSec, more),
    };
  });
