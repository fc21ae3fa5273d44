/*
 * Checks that goneWords names the missing model and a way out that fits the case. Each row patches
 * a show, plans an episode's work with real planning code, and hands the items of one plan part to
 * goneWords with the real translations.
 */
import { expect, test } from "vitest";
import { newShowCrew, showFor } from "../../../shared/crews/copies.ts";
import type { Show } from "../../../shared/records.ts";
import type { Patch } from "../../../shared/values.ts";
import { translate } from "../../app/words.ts";
import { type WorkPlan, workPlan } from "../../takes/plan.ts";
import { catalog, context, production, shot } from "../../takes/takes.fixture.ts";
import { goneWords } from "./goneWords.ts";

const gone = "openrouter:maker/gone-1";
/**
 * Image and music share one missing key, so the same model name is expected in each row.
 */
const models = { image: gone, music: gone };
const ADJUST = "choose another model on the show’s page, in Crew › Adjust this crew";

test.each<[string, keyof WorkPlan, Patch<Show>, way: string]>([
  ["the look", "prep", {}, `${ADJUST}.`],
  ["an episode's picture", "board", {}, `${ADJUST}, then press “Use the show’s crew for this `],
  ["a film's picture", "board", { format: "film" }, `${ADJUST}.`],
  ["a picture from before crews", "board", { crew: undefined }, "try again later."],
  ["the music", "music", {}, "use your own file, or try again later."],
])("the way out is there where nothing can make %s", (_, made, members, way) => {
  const { show } = context({ ...members, models });
  // The episode gets a crew of its own, which is what can send a shot's picture to the episode's
  // wording.
  const episode = production([shot("shot_1")], {}, { crew: newShowCrew(show.format) });
  // A part may be one item, a list or absent; this makes a list of each.
  const items = [workPlan({ ...context(), show }, episode, [])[made] ?? []].flat();
  const data = { catalog, showRecord: show, show: showFor(show, episode) };
  const words = goneWords(translate, data, items);
  // Only a part of the sentence is compared, so the second row can stop before its end.
  expect(words).toContain(`maker/gone-1 isn’t offered at the moment: ${way}`);
});
