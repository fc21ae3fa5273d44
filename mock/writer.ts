import type { Production, Show } from "../shared/records.ts";
import { type Fields, fields, list, text } from "./exchange.ts";
import { checked, watched } from "./stories/checks.ts";
import { filmPlan, filmScenes } from "./stories/film.ts";
import { castAs, renamed } from "./stories/names.ts";
import { shotAgain } from "./stories/rewrites.ts";
import { episode, episodeAgain } from "./stories/season.ts";
import { FILM, type Shot, type Story, storyOf } from "./stories/stories.ts";

/** Writes whatever the desk's writer is asked for, in the shape of the answer that the request shows. */

export interface Message {
  role: string;
  content: unknown;
}

type Told = Pick<Show, "format" | "targetSec" | "plan" | "places" | "seasonSize">;

/** A writing task's request, as far as the answer follows from it. */
interface Request {
  show: Told;
  cast: { id: string; name: string }[];
  story: Story;
  system: string;
  /** The answer's shape. */
  shape: string;
}

const UNTOLD: Told = { format: "vertical", targetSec: 75, plan: [], places: [] };

/** What the request tells of the show; nothing where it is no desk that asks. */
function materialIn(messages: readonly Message[]): Fields {
  try {
    return fields(JSON.parse(text(messages.at(-1)?.content)));
  } catch {
    return {};
  }
}

function requestOf(messages: readonly Message[], system: string): Request {
  const material = materialIn(messages);
  const show: Told = { ...UNTOLD, ...fields(material.show) };
  return {
    show,
    cast: list(material.cast) as Request["cast"],
    story: storyOf(show.format),
    system,
    shape: shapeIn(system),
  };
}

const shapeIn = (system: string): string => system.slice(system.lastIndexOf("Answer:"));

/* The show */

const SENTENCE_END = /(?<=[.!?]”?) /u;

const firstSentence = (words: string): string => words.split(SENTENCE_END)[0] ?? "";

function showAnswer({ show, story }: Request) {
  const { title, cast, places, season } = story;
  const world = {
    cast: cast.map(({ portrait: _, body: __, ...person }) => person),
    places: places.map(({ name, look }) => ({ name, look })),
  };
  if (show.format === "film") {
    const { logline, design } = FILM;
    return { title, logline, ...design, plan: filmPlan(show.targetSec), ...world };
  }
  const plan = season.plan
    .slice(0, show.seasonSize)
    .map(({ opens: _, closes: __, says: ___, ...beat }) => beat);
  return { title, logline: season.logline, plan, ...world };
}

const MOST_SENTENCES = 6;
const LATEST_BEATS = 3;

function storySoFar({ show, story, system }: Request): string {
  if (show.format === "film") return FILM.plan.map(({ summary }) => summary).join(" ");
  const { storySoFar: told, plan } = story.season;
  const n = writtenIn(system)?.episode ?? 1;
  const before = told[Math.min(n, told.length) - 1] ?? "";
  const since = plan
    .filter((beat) => beat.n > told.length && beat.n <= n)
    .slice(-LATEST_BEATS)
    .map(({ summary }) => firstSentence(summary));
  const room = MOST_SENTENCES - since.length;
  return [...before.split(SENTENCE_END).slice(0, room), ...since].join(" ");
}

/* Shots */

const shotAnswer = ({ still: _, canGo: __, ...shot }: Partial<Shot>) => shot;

const scenes = ({ show }: Request, again = false) =>
  filmScenes(
    show.plan.length > 0 ? show.plan : filmPlan(show.targetSec),
    show.targetSec,
    again,
  ).map((scene) => ({ ...scene, shots: scene.shots.map(shotAnswer) }));

function episodeAnswer(request: Request, missing: readonly string[]) {
  const { show, story, shape } = request;
  const { format, targetSec } = show;
  const newCast = showAnswer(request).cast.filter(({ name }) => missing.includes(name));
  const joining = newCast.length > 0 && { newCast };
  if (format === "film") {
    const { title } = story;
    return { n: 1, title, logline: FILM.logline, ...joining, scenes: scenes(request) };
  }
  const n = Number(/"n":(\d+)/.exec(shape)?.[1] ?? 1);
  const beats = [...show.plan, ...story.season.plan];
  const { title = `Night ${n}`, summary = story.season.logline } =
    beats.find((beat) => beat.n === n) ?? {};
  const written = story.season.episodes.find((one) => one.n === n);
  const logline = written?.title === title ? written.logline : firstSentence(summary);
  return { n, title, logline, ...joining, shots: episode(format, n, targetSec).map(shotAnswer) };
}

/** The episode or film that a request holds as it is written. The creator's note stands before it. */
function writtenIn(system: string): Production | undefined {
  const [, record] =
    /.*\n(?:Episode|The film) as written[^:\n]*: (\{[^\n]*\})\n/s.exec(system) ?? [];
  return record === undefined ? undefined : JSON.parse(record);
}

function rewriteAnswer(request: Request) {
  const { show, cast, story, system } = request;
  const written = writtenIn(system);
  const shots = written?.sequences.flatMap((sequence) => sequence.shots) ?? [];
  const [, id] = /.*\nReplace only the shot (\w+)/s.exec(system) ?? [];
  const shot = shots.find((one) => one.id === id);
  if (shot) {
    const named = [...cast, ...show.places];
    const nameOf = (one: string) => named.find((known) => known.id === one)?.name;
    return { shots: shotAgain(story, shot, nameOf).map(shotAnswer) };
  }
  // A second note takes the first one's changes back.
  if (show.format === "film") {
    const again = scenes(request, true);
    const isRewritten = again.flatMap((scene) => scene.shots).length === shots.length;
    return { scenes: isRewritten ? scenes(request) : again };
  }
  const about = [show.format, written?.episode ?? 1, show.targetSec] as const;
  const again = episodeAgain(...about);
  return { shots: (again.length === shots.length ? episode(...about) : again).map(shotAnswer) };
}

/* The answer that was asked for */

function writing(messages: readonly Message[], system: string) {
  const request = requestOf(messages, system);
  const { show, cast, story, shape } = request;
  const asks = (key: string) => shape.includes(`"${key}"`);
  const nameOf = ({ name }: { name: string }) => name;
  const people = castAs(story.cast.map(nameOf), cast.map(nameOf));
  const places = castAs(story.places.map(nameOf), show.places.map(nameOf));
  const answer = () => {
    if (asks("storySoFar")) return { storySoFar: storySoFar(request) };
    if (asks("plan")) return showAnswer(request);
    if (asks("title")) return episodeAnswer(request, people.missing);
    return rewriteAnswer(request);
  };
  return renamed(answer(), new Map([...people.names, ...places.names]));
}

export function write(messages: readonly Message[]): string {
  const system = messages
    .filter(({ role }) => role === "system")
    .map(({ content }) => text(content))
    .join("\n");
  if (!system.includes("Answer:")) return JSON.stringify({ answer: "There is nothing to write." });
  const parts = list(messages.at(-1)?.content).map(fields);
  const shape = shapeIn(system);
  if (shape.includes('"pictures"')) return JSON.stringify(checked(parts));
  if (shape.includes('"portraits"')) return JSON.stringify(watched(parts));
  return JSON.stringify(writing(messages, system));
}
