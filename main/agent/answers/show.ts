import type {
  CastProposal,
  PlaceProposal,
  RecapAnswer,
  ShowAnswer,
} from "../../../shared/answers.ts";
import type { FilmDesign, FilmPlant, PlanBeat } from "../../../shared/records.ts";
import { patched } from "../../../shared/values.ts";
import { MOST } from "../../../shared/writer/most.ts";
import type { Fields } from "../../providers/fields.ts";
import type { AnswerRead } from "../types.ts";
import {
  fail,
  filledIn,
  given,
  list,
  nameField,
  object,
  optional,
  optionalName,
  positiveInteger,
  read,
  required,
  secondsField,
} from "./fields.ts";

/** Reads the answers that tell of the whole show. The first member that fails, in the order of reading, is reported. */

export const readShowAnswer = (text: string): AnswerRead<ShowAnswer> =>
  read(text, (answer) => {
    const film = designOf(answer);
    return {
      title: required(answer.title, "title"),
      logline: required(answer.logline, "logline"),
      plan: planOf(answer.plan),
      ...(Object.keys(film).length > 0 && { film }),
      cast: castOf(answer.cast, "cast"),
      places: filledIn(answer.places, "places", MOST.places).map(placeOf),
    };
  });

export const readRecapAnswer = (text: string): AnswerRead<RecapAnswer> =>
  read(text, ({ storySoFar }) => ({ storySoFar: required(storySoFar, "storySoFar") }));

function designOf(answer: Fields): FilmDesign {
  const plants = given(answer.plants, (value) =>
    filledIn(value, "plants", MOST.plants).map(plantOf),
  );
  const text = (member: "pitch" | "openingImage" | "finalImage") =>
    optional(answer[member], member) || undefined;
  return patched<FilmDesign>(
    {},
    {
      pitch: text("pitch"),
      openingImage: text("openingImage"),
      finalImage: text("finalImage"),
      plants,
    },
  );
}

function plantOf(value: unknown): FilmPlant {
  const { plant, payoff } = object(value, "plants");
  return {
    plant: required(plant, "plants.plant"),
    payoff: optional(payoff, "plants.payoff") ?? "",
  };
}

/** A writer who refuses may do so within the shape of the answer, which then plans nothing. */
function planOf(value: unknown): PlanBeat[] {
  const plan = list(value, "plan", MOST.beats).map(beatOf);
  return plan.length > 0 ? plan : fail("plan");
}

/** An episode of a season, or a scene of a film. */
function beatOf(value: unknown): PlanBeat {
  const beat = object(value, "plan");
  const text = (member: keyof PlanBeat) => optional(beat[member], `plan.${member}`);
  const scene = {
    seconds: secondsField(beat.seconds, "plan.seconds"),
    place: optionalName(beat.place, "plan.place") || undefined,
    time: text("time") || undefined,
    want: text("want") || undefined,
    obstacle: text("obstacle") || undefined,
    turn: text("turn") || undefined,
    light: text("light") || undefined,
    ambience: text("ambience") || undefined,
    music: text("music") || undefined,
  };
  return patched<PlanBeat>(
    {
      n: positiveInteger(beat.n, "plan.n"),
      title: required(beat.title, "plan.title"),
      summary: required(beat.summary, "plan.summary"),
    },
    { hook: text("hook"), cliffhanger: text("cliffhanger"), ...scene },
  );
}

export const castOf = (value: unknown, field: "cast" | "newCast"): CastProposal[] =>
  filledIn(value, field, MOST.people).map((member) => {
    const person = object(member, field);
    const text = (name: keyof CastProposal) => optional(person[name], `${field}.${name}`) ?? "";
    return {
      name: nameField(person.name, `${field}.name`),
      role: text("role"),
      // Somebody who is only heard has none.
      look: text("look"),
      personality: text("personality"),
      // A cat has none.
      voiceHint: text("voiceHint"),
    };
  });

function placeOf(value: unknown): PlaceProposal {
  const { name, look } = object(value, "places");
  return { name: nameField(name, "places.name"), look: required(look, "places.look") };
}
