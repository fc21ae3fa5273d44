import { cueOf } from "../../../shared/cut/cues.ts";
import type { IntentOf } from "../../../shared/intents.ts";
import type { PlanBeat, Show } from "../../../shared/records.ts";
import { filmTemplate, fitScenes } from "../../../shared/show/film.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { patched, toTenth } from "../../../shared/values.ts";
import { heldToMeasures, planMeasures } from "../../../shared/writer/measures.ts";
import { MOST } from "../../../shared/writer/most.ts";
import { changed } from "./changed.ts";
import { type Command, refuse } from "./command.ts";
import { requireShow } from "./lookUps.ts";
import { newCharacters } from "./makeShots.ts";
import { newcomers } from "./names.ts";
import { putCharacter, putShow } from "./putRecords.ts";

/** The writer's plan of a show lands beside the people and places that are there already. */
export const landShow: Command<IntentOf<"landShow">> = (state, { answer }, context) => {
  const show = requireShow(state);
  const inScenes = FORMATS[show.format].plan === "scenes";
  const held = heldToMeasures(answer, planMeasures(show), inScenes);
  const { title, logline, film, cast } = held;
  const plan = inScenes ? timedScenes(show, held.plan).map(withCueFor(show)) : held.plan;

  const added = newcomers(show.places, held.places).map(({ name, look }) => ({
    name,
    look,
    id: context.newId("place"),
  }));
  const places = [...show.places, ...added];
  if (added.length > 0 && places.length > MOST.places) {
    refuse({ code: "too_many_places", most: MOST.places });
  }

  const landed = { title, logline, plan, places, film, planAcceptedAt: undefined };
  return changed(state, [
    putShow(state, patched(show, landed)),
    ...newCharacters(state, cast, context).map(putCharacter),
  ]);
};

/** The writer says in English that a scene has no music. The cut reads it in French too, and so does the creator. */
const withCueFor =
  ({ language }: Show) =>
  (beat: PlanBeat): PlanBeat =>
    language === "fr" && beat.music && !cueOf(beat.music)
      ? { ...beat, music: "Pas de musique" }
      : beat;

/** Every scene with its seconds. Those of an idea fill the film's story; a pasted script keeps its own. */
function timedScenes({ format, targetSec, pasted }: Show, plan: PlanBeat[]): PlanBeat[] {
  const { storySec } = filmTemplate(targetSec);
  const shortest = FORMATS[format].shotSec.min;
  if (!pasted && plan.length * shortest > storySec) {
    refuse({ code: "scenes_past_length", scenes: plan.length });
  }
  const evenShare = Math.max(shortest, toTenth(storySec / plan.length));
  const timed = plan.map((beat) => ({ ...beat, seconds: beat.seconds ?? evenShare }));
  return pasted ? timed : fitScenes(timed, storySec, shortest);
}
