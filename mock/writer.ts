import type { PlanBeat, Show } from "../shared/records.ts";
import { filmTemplate } from "../shared/show/film.ts";
import { FORMATS } from "../shared/show/formats.ts";
import { fields, list, text } from "./exchange.ts";

/**
 * Writes whatever the desk's writer is asked for, in the shape of the answer that the request shows: one small
 * story, told again in every episode, long enough and complete enough to be filmed.
 */

export interface Message {
  role: string;
  content: unknown;
}

interface Material {
  show: Pick<Show, "format" | "targetSec" | "plan" | "places" | "seasonSize">;
  names: string[];
}

const CAST = [
  {
    name: "Mira",
    role: "Keeper of the lighthouse",
    look: "A woman of 34, tall and thin, brown skin, short black hair, a yellow oilskin over a grey jumper.",
    personality: "Stubborn, dry, afraid of being left.",
    voiceHint: "woman, thirties, low and calm",
  },
  {
    name: "Jonas",
    role: "Her brother",
    look: "A man of 29, stocky, freckled, red beard, a patched blue fisherman's coat.",
    personality: "Warm, a poor liar.",
    voiceHint: "man, twenties, quick and bright",
  },
  {
    name: "Old Tomas",
    role: "The last fisherman",
    look: "A man of 71, bent, white stubble, pale eyes, a black woollen cap he never takes off.",
    personality: "Says half of what he knows.",
    voiceHint: "man, seventies, rough and slow",
  },
];

const PLACES = [
  {
    name: "Lamp room",
    look: "A round room of glass and green iron, a brass lens taller than a person in its middle.",
  },
  {
    name: "Harbour",
    look: "A stone quay with three blue boats, nets on the wall and one lamp on a crooked pole.",
  },
];

const TURNS = [
  { title: "The light goes out", summary: "The lamp fails on the night a boat is missing." },
  { title: "A voice on the radio", summary: "Somebody answers from a boat that sank years ago." },
  { title: "What Tomas kept", summary: "The old man's logbook has a page too few." },
  { title: "Low water", summary: "The tide uncovers what was sunk on purpose." },
  { title: "The second key", summary: "The lamp room was locked from the inside." },
];

const MOMENTS = [
  ["stands at the window and watches the dark water", "No boat answers. Not one."],
  ["turns the dead lamp by hand, jaw set", "Then we turn it ourselves."],
  ["holds a wet logbook under the only light", "This page was cut out."],
  ["stops in the doorway, out of breath", "You knew. You knew all along."],
  ["lays a brass key on the table and steps back", "I was asked to keep it."],
  ["lifts the radio with both hands, listening", "Say that name again."],
] as const;

const SIZES = ["wide", "medium", "close", "medium", "insert"] as const;

const pick = <T>(from: readonly [T, ...T[]] | readonly T[], place: number): T =>
  from[place % from.length] as T;

function materialOf(messages: readonly Message[]): Material {
  let material: unknown;
  try {
    material = JSON.parse(text(messages.at(-1)?.content));
  } catch {
    material = {};
  }
  const { show, cast } = fields(material);
  const told = fields(show);
  const names = list(cast).map((member) => text(fields(member).name));
  return {
    show: { format: "vertical", targetSec: 75, plan: [], places: [], ...told },
    names: names.length > 0 ? names : CAST.map(({ name }) => name),
  };
}

/* The show */

function beats({ show }: Material): PlanBeat[] {
  const place = (i: number) => pick(PLACES, i).name;
  if (show.format !== "film") {
    const size = show.seasonSize ?? FORMATS[show.format].seasonSize ?? 8;
    return Array.from({ length: size }, (_, i) => ({
      n: i + 1,
      ...pick(TURNS, i),
      hook: "The light is out, and the sea is loud.",
      cliffhanger: "The radio says her own name.",
    }));
  }
  const { scenes, storySec } = filmTemplate(show.targetSec);
  const [, count] = scenes;
  const each = Math.floor(storySec / count);
  return Array.from({ length: count }, (_, i) => ({
    n: i + 1,
    ...pick(TURNS, i),
    place: place(i),
    time: "night",
    seconds: i === 0 ? storySec - each * (count - 1) : each,
    want: "To light the lamp before the boat comes in.",
    obstacle: "The lamp was broken on purpose.",
    turn: "From waiting to knowing.",
    light: "Cold moonlight from the left, one warm lamp.",
    ambience: "Wind, far waves, a ticking clockwork.",
    music: i === 0 ? "A slow accordion, low, from the first shot." : "none",
  }));
}

const writeShow = (material: Material) => ({
  title: "The Last Light",
  logline: "A lighthouse keeper must light a broken lamp before her brother's boat comes home.",
  ...(material.show.format === "film" && {
    pitch: "A lighthouse keeper has one night to light a lamp that somebody broke on purpose.",
    openingImage: "A dark lighthouse over a loud sea.",
    finalImage: "The same lighthouse, lit, over a still sea.",
    plants: [{ plant: "A brass key on a nail.", payoff: "The key opens the lamp room." }],
  }),
  plan: beats(material),
  cast: CAST,
  places: PLACES,
});

/* Shots */

function shots({ show, names }: Material, targetSec: number, from = 0) {
  const { min, max } = FORMATS[show.format].shotSec;
  const places = show.places.length > 0 ? show.places : PLACES;
  const count = Math.max(1, Math.round(targetSec / Math.min(4, max)));
  return Array.from({ length: count }, (_, i) => {
    const [moment, line] = pick(MOMENTS, from + i);
    const [who, listener] = [pick(names, i), pick(names, i + 1)];
    const spoken = i % 2 === 1;
    return {
      description: `${who} ${moment}, shot ${from + i + 1}, one warm lamp behind.`,
      camera: "Eye level, locked.",
      size: pick(SIZES, i),
      seconds: Math.min(max, Math.max(min, targetSec / count)),
      characters: spoken && listener !== who ? [who, listener] : [who],
      place: pick(places, Math.floor(i / 4)).name,
      sound: "Wind and far waves.",
      ...(spoken && { line: { who, text: line, delivery: "low, holding back" } }),
    };
  });
}

function scenes(material: Material) {
  const plan = material.show.plan.length > 0 ? material.show.plan : beats(material);
  return plan.map(({ n, seconds = material.show.targetSec / plan.length }) => ({
    n,
    axis: "Mira is screen-left, Jonas screen-right",
    shots: shots(material, seconds, 10 * n),
  }));
}

/* Checks: the pictures are named in the texts between them */

const labels = (messages: readonly Message[], label: RegExp): string[] =>
  list(messages.at(-1)?.content)
    .map((part) => text(fields(part).text))
    .filter((words) => label.test(words));

const watched = (messages: readonly Message[]) => ({
  portraits: {},
  shots: labels(messages, /^Shot \d+: /).map((words) => ({
    n: Number(/\d+/.exec(words)?.[0]),
    mouth: words.includes('"words"') ? "hidden" : "none",
    ages: {},
    drift: "",
  })),
});

const checked = (messages: readonly Message[]) => ({
  pictures: labels(messages, /^Picture \d+: /).map((_, i) => ({
    n: i + 1,
    close: false,
    like: "",
    change: "",
  })),
});

/* The answer that was asked for */

/** A single shot is rewritten under a cap of its own. */
const ONE_SHOT_TOKENS = 3000;

export function write(messages: readonly Message[], maxTokens: number): string {
  const asked = messages
    .filter(({ role }) => role === "system")
    .map(({ content }) => text(content))
    .join("\n");
  const shape = asked.slice(asked.lastIndexOf("Answer:"));
  const asks = (key: string) => shape.includes(`"${key}"`);
  const material = materialOf(messages);
  const episode = {
    n: Number(/"n": ?(\d+)/.exec(shape)?.[1] ?? 1),
    title: "The light goes out",
    logline: "The lamp fails on the night a boat is missing.",
  };
  const answer = () => {
    if (asks("pictures")) return checked(messages);
    if (asks("portraits")) return watched(messages);
    if (asks("storySoFar")) {
      return { storySoFar: "The lamp failed. Mira lit it by hand, and the radio answered." };
    }
    if (asks("plan")) return writeShow(material);
    if (asks("scenes")) return { ...episode, scenes: scenes(material) };
    if (asks("title")) return { ...episode, shots: shots(material, material.show.targetSec) };
    if (asks("shots")) {
      return { shots: shots(material, maxTokens <= ONE_SHOT_TOKENS ? 4 : material.show.targetSec) };
    }
    return { answer: "There is nothing to write." };
  };
  return JSON.stringify(answer());
}
