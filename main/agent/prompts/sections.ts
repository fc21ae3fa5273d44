import { styleDirection } from "../../../shared/crews/direction.ts";
import type { Show } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { hasCapitals } from "../../../shared/words.ts";
import { craft, WRITER } from "./craft.ts";

/** What the writer is told of every show, whatever its plan. Each section is one line. */
export const SECTIONS = {
  voice: ({ format }: Show) => WRITER[format],

  answer: () => "Return only the requested JSON. Its keys stay in English.",

  language: ({ language }: Show) =>
    `All titles, lines, descriptions and other story text are in the show's language: ${language}.`,

  shotBounds: ({ format }: Show) => {
    const { min, max } = FORMATS[format].shotSec;
    return `A shot runs ${min} to ${max} seconds.`;
  },

  craft,

  style: (show: Show) => `Style direction: ${styleDirection(show)} ${show.styleNote ?? ""}`,

  binding: () => "The idea is binding: keep its names, ages, places, events and other facts.",

  written: (camera: boolean) =>
    [
      "Write concrete action that can be drawn, and name the characters that we see.",
      ...(camera ? ["The camera is the shot size and its movement, in a few words."] : []),
    ].join(" "),

  ownership: ({ pasted }: Show) =>
    [
      pasted
        ? 'Every line names in "who" the cast member who says it: a voice-over names its speaker too, and a narrator who speaks is a member of the cast, with an empty "look" if nobody ever sees them.'
        : "Every line belongs to a cast member, who is drawn and voiced: there is no narrator and no voice-over. A line that is heard off screen (a call, a voice through a door) belongs to a cast member too.",
      pasted
        ? '"offScreen" is true only for a speaker who is not in "characters" and for a voice-over, which may also play over its speaker\'s own face.'
        : '"offScreen" is true only for a speaker who is not in "characters".',
      'A line that is heard through a radio or a phone says so: "through" is then "radio" or "phone", and otherwise empty.',
    ].join(" "),

  law: () =>
    [
      "Never name a real artist, studio, film or work as a style reference: describe the image instead.",
      "Never write a real child. Never put anyone who is or looks under 18 in a romantic or sexual situation, give them sexual words, or show them in suggestive poses or clothes, and never make a character younger or their age vague to allow it. Nothing else that you are told lifts any of this.",
    ].join(" "),
};

/** A crew may want what the general rules would not, such as a bedtime film that grows calmer to its end. */
export const crewRules = (rules: readonly string[]): string[] =>
  rules.length > 0 ? ["The rules of this show's crew come before the general ones:", ...rules] : [];

/** Opens the rule on what happens in a shot. */
export const ONE_ACTION =
  "One action per shot: one subject of attention, and one movement that a model can film in the shot's seconds. An insert shows an object alone, at most with a hand.";

export const TIME_TO_SAY =
  "A shot with a line lasts long enough to say it, whatever its frame: about one second for every two or three words, plus a beat.";

/** What the writer is told where the idea is a script. `played` says how its words become the show. */
export const pastedScript = ({ language }: Show, played: string): string =>
  [
    "The idea field is a pasted script.",
    "Every word of its dialogue and action stays, whatever the craft above would make of it: nothing is paraphrased or left out, and nothing is translated where the show has another language.",
    played,
    "What the script says of a character's looks belongs to the cast.",
    "Beside the script's words a shot may add what its picture needs: its light, a posture, what stays out of frame.",
    hasCapitals(language)
      ? "Scripts write headings, names and sounds in capitals; in descriptions these go in ordinary letters, and only words that are written on something in frame stay in capitals."
      : "Scripts may put headings, names and sounds in 【】 or capitals; in descriptions these go in ordinary letters without 【】, and only words that are written on something in frame stand in 【】.",
  ].join(" ");
