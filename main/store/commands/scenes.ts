import type { Production, Sequence } from "../../../shared/records.ts";
import {
  cannotJoin,
  cannotSplit,
  filmScenes,
  partTitles,
  placeInScenes,
  secondsOf,
} from "../../../shared/show/scenes.ts";
import { patched } from "../../../shared/values.ts";
import { changed } from "./changed.ts";
import { type Commands, refuse } from "./command.ts";
import { requireProduction } from "./lookUps.ts";
import { putProduction } from "./putRecords.ts";

/** The creator's edits of a film's scenes. */

/** The scene that holds the shot, the one before it, and the shot's place in it. */
function sceneOf(production: Production, shotId: string) {
  const place = placeInScenes(production, shotId);
  if (typeof place === "string") return refuse({ code: place });
  const { scenes, scene, index } = place;
  return {
    scene: scenes[scene] ?? refuse({ code: "unknown_shot" }),
    before: scenes[scene - 1],
    index,
  };
}

const timed = (scene: Sequence): Sequence =>
  scene.seconds === undefined ? scene : { ...scene, seconds: secondsOf(scene.shots) };

/** Refuses with the code that a test of a scene gave, when it gave one. */
function refuseScene(
  code: "no_scenes" | "unknown_shot" | "scene_starts_here" | "scene_planned" | undefined,
): void {
  if (code !== undefined) refuse({ code });
}

export const SCENE_EDITS: Commands<"splitShowScene" | "joinShowScene" | "editShowScene"> = {
  splitShowScene(state, { productionId, shotId }, context) {
    const production = requireProduction(state, productionId);
    refuseScene(cannotSplit(production, shotId));
    const { scene, index } = sceneOf(production, shotId);
    const { title, place, time, light, ambience, axis, seconds } = scene;
    const part = patched<Sequence>(
      { id: context.newId("seq"), title, summary: "", shots: [] },
      { place, time, light, ambience, axis, seconds, split: true, shots: scene.shots.slice(index) },
    );
    const kept = { ...scene, shots: scene.shots.slice(0, index) };
    const sequences = production.sequences.flatMap((sequence) =>
      sequence === scene ? [timed(kept), timed(part)] : [sequence],
    );
    const split = { ...production, sequences: partTitles(sequences) };
    return changed(state, [putProduction(split, context)]);
  },

  joinShowScene(state, { productionId, shotId }, context) {
    const production = requireProduction(state, productionId);
    refuseScene(cannotJoin(production, shotId));
    const { scene, before } = sceneOf(production, shotId);
    const sequences = production.sequences
      .filter((sequence) => sequence !== scene)
      .map((sequence) =>
        sequence === before
          ? timed({ ...sequence, shots: [...sequence.shots, ...scene.shots] })
          : sequence,
      );
    const joined = { ...production, sequences: partTitles(sequences) };
    return changed(state, [putProduction(joined, context)]);
  },

  editShowScene(state, { productionId, sceneId, patch }, context) {
    const production = requireProduction(state, productionId);
    const scenes = filmScenes(production);
    if (scenes.length === 0) refuse({ code: "no_scenes" });
    const scene = scenes.find(({ id }) => id === sceneId) ?? refuse({ code: "unknown_scene" });
    const edited =
      "music" in patch ? patched(scene, { music: patch.music?.trim() || undefined }) : scene;
    const sequences = production.sequences.map((one) => (one === scene ? edited : one));
    return changed(state, [putProduction({ ...production, sequences }, context)]);
  },
};
