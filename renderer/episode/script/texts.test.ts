/*
 * Checks that the notice for an unsaved music cue takes the scene's number from the view handed to
 * it, not from its id.
 */
import { expect, test } from "vitest";
import { lastBoatFilm } from "../../takes/lastBoatHome/film.fixture.ts";
import { cueText } from "./texts.ts";

test("a cue that was not saved is told by the place that its scene has by then", () => {
  const cue = cueText("prod_3", "seq_2");
  const told = (scenes: readonly string[]) => {
    // Going through the ids puts the scenes in their order and drops a scene that is not listed.
    const productions = lastBoatFilm.productions.map((film) => ({
      ...film,
      sequences: scenes.flatMap((id) => film.sequences.filter((scene) => scene.id === id)),
    }));
    return cue.unsaved?.("Drums", { ...lastBoatFilm, productions });
  };
  expect(told(["seq_1", "seq_2", "seq_3"])).toMatch(/^The music of scene 2 changed .*“Drums”$/);
  expect(told(["seq_1", "seq_3", "seq_2"])).toMatch(/^The music of scene 3 changed/);
  expect(told(["seq_1", "seq_3"])).toBeUndefined();
});
