import type { ShowAnswer } from "../answers.ts";
import type { PlanBeat, Show } from "../records.ts";
import { type FilmTemplate, filmTemplate } from "../show/film.ts";
import { FORMATS } from "../show/formats.ts";
import { own, patched, toTenth, utf8Length } from "../values.ts";
import { KANJI_OR_KANA } from "../words.ts";
import { MOST } from "./most.ts";

/**
 * A show's texts travel inside every later prompt. So they are cut, when they land, to budgets in the bytes that a
 * prompt counts, and an episode can be priced over the largest show that the budgets allow.
 */

/** The bytes of a text inside a JSON string in UTF-8. */
export const promptBytes = (text: string): number => utf8Length(JSON.stringify(text)) - 2;

export const SHOW = { title: 120, logline: 600 };
export const PLACE = { name: MOST.nameBytes, look: 1000 };
export const CHARACTER = {
  name: MOST.nameBytes,
  role: 200,
  look: 900,
  personality: 300,
  notes: 300,
};
export const FILM = { pitch: 600, openingImage: 600, finalImage: 600, plant: 400, payoff: 400 };
export const SEASON_BEAT = { title: 120, summary: 700, hook: 300, cliffhanger: 300 };
export const SCENE = {
  title: 100,
  summary: 1800,
  place: 200,
  time: 100,
  want: 300,
  obstacle: 300,
  turn: 300,
  light: 600,
  ambience: 400,
  music: 450,
};
/** The longest that a film's scene lands. */
export const SECONDS_MAX = 9999.9;

/** How many of each a show is expected to hold at most. */
interface Counts {
  beats: number;
  plants: number;
  cast: number;
  places: number;
}

export interface Measures extends Counts {
  show: typeof SHOW;
  film: typeof FILM;
  place: typeof PLACE;
  character: typeof CHARACTER;
  beat: typeof SEASON_BEAT | typeof SCENE;
}

type Measured = Pick<Show, "format" | "seasonSize" | "targetSec" | "pasted">;

export const planMeasures = (show: Measured): Measures => ({
  show: SHOW,
  film: FILM,
  place: PLACE,
  character: CHARACTER,
  ...(FORMATS[show.format].plan === "scenes"
    ? { beat: SCENE, ...filmCounts(show, filmTemplate(show.targetSec)) }
    : { beat: SEASON_BEAT, ...seasonCounts(show) }),
});

const seasonCounts = ({ format, seasonSize }: Measured): Counts => ({
  beats: seasonSize ?? FORMATS[format].seasonSize ?? 8,
  plants: 0,
  cast: 10,
  places: 8,
});

/** A pasted script brings its own scenes, people and places; an idea is written to the film's length. */
function filmCounts(
  { pasted }: Measured,
  { scenes, storySec, speaking, places }: FilmTemplate,
): Counts {
  const mostScenes = scenes[1];
  return pasted
    ? { beats: Math.max(2 * mostScenes, Math.ceil(storySec / 20)), plants: 8, cast: 12, places: 12 }
    : {
        beats: mostScenes,
        plants: 8,
        cast: Math.max(6, speaking + 3),
        places: Math.max(5, places[1]),
      };
}

const ELLIPSIS = "…";
/** Nothing in kanji or kana, where a whole text may follow one blank. */
const LAST_WORD = new RegExp(`\\s+(?:(?!${KANJI_OR_KANA.source})\\S)*$`, "u");

/** The text whole where it keeps to the bytes, else cut at a word's end. */
export function clipTo(text: string, bytes: number): string {
  if (promptBytes(text) <= bytes) return text;
  let room = bytes - promptBytes(ELLIPSIS);
  let cut = "";
  for (const character of text) {
    room -= promptBytes(character);
    if (room < 0) break;
    cut += character;
  }
  const endsWord = /^\s/u.test(text.slice(cut.length));
  const words = endsWord ? cut : cut.replace(LAST_WORD, "");
  return (words || cut).trimEnd() + ELLIPSIS;
}

/** The record with its texts cut to their budgets. A member without a budget stays as it is. */
const clipped = <T extends object>(record: T, budgets: Readonly<Record<string, number>>): T => ({
  ...record,
  ...Object.fromEntries(
    Object.entries(record).flatMap(([member, value]) => {
      const bytes = own(budgets, member);
      return typeof value === "string" && bytes ? [[member, clipTo(value, bytes)]] : [];
    }),
  ),
});

const heldSeconds = (seconds: number): number =>
  Math.min(SECONDS_MAX, Math.max(0.1, toTenth(seconds)));

/** The beat as the n-th of its plan, with the members that a plan of its kind has. */
function heldBeat(beat: PlanBeat, n: number, { beat: budgets }: Measures, film: boolean): PlanBeat {
  const { title, summary, hook, cliffhanger, ...scene } = beat;
  const seconds = scene.seconds === undefined ? undefined : heldSeconds(scene.seconds);
  const others = film ? { ...scene, n, seconds } : { hook, cliffhanger };
  return clipped(patched<PlanBeat>({ n, title, summary }, others), budgets);
}

/** The answer cut to what the show may hold. */
export function heldToMeasures(answer: ShowAnswer, measures: Measures, film: boolean): ShowAnswer {
  const { title, logline, plan, film: design, cast, places } = answer;
  const beats = film ? plan : plan.slice(0, measures.beats);
  return {
    ...clipped({ title, logline }, measures.show),
    plan: beats.map((beat, i) => heldBeat(beat, i + 1, measures, film)),
    ...(film &&
      design && {
        film: {
          ...clipped(design, measures.film),
          ...(design.plants && {
            plants: design.plants.map((plant) => clipped(plant, measures.film)),
          }),
        },
      }),
    cast: cast.map((member) =>
      clipped(member, { ...measures.character, voiceHint: measures.character.notes }),
    ),
    places: places.map((place) => clipped(place, measures.place)),
  };
}
