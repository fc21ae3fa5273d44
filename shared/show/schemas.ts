import * as v from "valibot";
import { PROVIDERS } from "../catalog/providers.ts";
import { CREW_NAME_MAX } from "../crews/ownFile.ts";
import { PACES } from "../crews/pace.ts";
import { RULES_CAP } from "../crews/writerRules.ts";
import { CUE_MAX } from "../cut/cues.ts";
import { SPEEDS } from "../cut/timing.ts";
import type {
  BriefPatch,
  CrewAdjustment,
  CrewRead,
  RestoredRecords,
  ShotFields,
  ShowFields,
} from "../intents.ts";
import type {
  CharacterVoice,
  Crew,
  EpisodeSound,
  FilmDesign,
  PlanBeat,
  ShotEdit,
  ShowModels,
  ShowPlace,
  SpokenLine,
} from "../records.ts";
import {
  amount,
  amountOf,
  anyText,
  closed,
  count,
  flag,
  ifGiven,
  listOf,
  maybe,
  modelKey,
  open,
  optionalModel,
  orNull,
  pick,
  type RulesOf,
  recordId,
  text,
  textOf,
  wholeOf,
} from "../rules.ts";
import { MOST } from "../writer/most.ts";
import { STYLE_IDS } from "./looks.ts";

/** What well-formed records and their parts are, where they arrive with a change by the window or in a crew file. */

export const style = pick(STYLE_IDS);
const resolution = pick(["720p", "1080p"]);
const music = pick(["spotted", "under"]);
export const targetSec = amountOf(1, 900);

/* Crews */

const releaseId = textOf(100);
const hash = textOf(64);

/** Open at every level: what a newer desk adds to a crew travels along. */
export const crewCopy = open({
  id: releaseId,
  name: maybe(textOf(CREW_NAME_MAX)),
  version: count,
  schema: maybe(count),
  models: open({
    text: textOf(300),
    image: textOf(300),
    references: optionalModel,
    video: textOf(300),
    lines: optionalModel,
    wides: optionalModel,
  }),
  sound: flag,
  rules: listOf(text, 40),
  starts: maybe(
    open({
      targetSec: maybe(targetSec),
      style: maybe(style),
      resolution: maybe(resolution),
      styleNote: maybe(text),
    }),
  ),
  music: maybe(music),
  structure: maybe(text),
  camera: maybe(text),
  averageShotSec: maybe(amountOf(0.5, 60)),
  shotLengths: maybe(text),
  keyLines: maybe(text),
  origin: maybe(
    open({
      release: open({ id: releaseId, version: count, hash }),
      writing: maybe(open({ version: count, hash })),
      declined: maybe(count),
    }),
  ),
} satisfies RulesOf<Crew>);

/** The members of a crew adjustment, which travel alone or within an intent. */
export const crewAdjustment = {
  models: closed({
    text: modelKey,
    image: modelKey,
    references: orNull(modelKey),
    video: modelKey,
    lines: orNull(modelKey),
    wides: orNull(modelKey),
  }),
  pace: maybe(pick(PACES)),
  sound: flag,
  music: maybe(music),
  rules: listOf(textOf(RULES_CAP.each), RULES_CAP.count),
} satisfies RulesOf<CrewAdjustment>;

export const crewRead = {
  expect: textOf(64),
  from: wholeOf(1, 10_000),
} satisfies RulesOf<CrewRead>;

/* The show. What a text of it is saved with may hold what a newer desk, or somebody by hand, added beside it. */

const planBeat = open({
  n: count,
  title: text,
  summary: text,
  hook: maybe(text),
  cliffhanger: maybe(text),
  seconds: maybe(amount),
  place: maybe(text),
  time: maybe(text),
  want: maybe(text),
  obstacle: maybe(text),
  turn: maybe(text),
  light: maybe(text),
  ambience: maybe(text),
  music: maybe(text),
} satisfies RulesOf<PlanBeat>);
export const plan = listOf(planBeat, MOST.beats);

export const place = open({
  id: recordId,
  name: text,
  look: text,
  picture: maybe(text),
} satisfies RulesOf<Omit<ShowPlace, "formerNames">>);

const film = open({
  pitch: maybe(text),
  openingImage: maybe(text),
  finalImage: maybe(text),
  plants: maybe(listOf(open({ plant: text, payoff: text }), MOST.plants)),
} satisfies RulesOf<FilmDesign>);

const models = closed({
  text: optionalModel,
  image: optionalModel,
  video: optionalModel,
  voice: optionalModel,
  music: optionalModel,
} satisfies RulesOf<ShowModels>);

export const showFields = closed({
  title: ifGiven(text),
  logline: ifGiven(text),
  style: ifGiven(style),
  language: ifGiven(text),
  targetSec: ifGiven(targetSec),
  resolution: ifGiven(resolution),
  styleNote: maybe(text),
  seasonSize: maybe(wholeOf(1, 60)),
  models: maybe(models),
  storySoFar: maybe(text),
  film: maybe(film),
  frame: maybe(pick(["scope", "full"])),
} satisfies RulesOf<ShowFields>);

/* Characters */

export const characterName = textOf(500);

export const voice = closed({
  provider: pick(PROVIDERS.map(({ id }) => id)),
  voiceId: textOf(200),
  name: textOf(500),
  model: optionalModel,
  previewUrl: maybe(textOf(2048)),
} satisfies RulesOf<CharacterVoice>);

/* Productions */

const gain = maybe(amountOf(0, 1));

export const sound = closed({
  music: maybe(text),
  dialogue: gain,
  musicLevel: gain,
  clips: gain,
  burnCaptions: maybe(flag),
} satisfies RulesOf<EpisodeSound>);

export const heardThrough = maybe(pick(["radio", "phone"]));

const line = closed({
  characterId: maybe(recordId),
  text,
  delivery: maybe(text),
  offScreen: maybe(flag),
  through: heardThrough,
} satisfies RulesOf<SpokenLine>);

const edit = closed({
  inSec: maybe(amount),
  outSec: maybe(amount),
  holdFrames: maybe(wholeOf(0)),
  lineUnderNext: maybe(flag),
  lineDelaySec: maybe(amount),
  flip: maybe(flag),
  ownSound: gain,
  speed: maybe(closed({ rate: pick(SPEEDS), fromSec: maybe(amount), toSec: maybe(amount) })),
} satisfies RulesOf<ShotEdit>);

/** A catalog key: a provider, a colon and its own id, which may hold colons too. */
const shotModel = v.pipe(textOf(200), v.regex(/^[a-z]+:[\w.\-/:@]+$/));

export const shotPatch = closed({
  description: ifGiven(text),
  camera: ifGiven(text),
  durationSec: ifGiven(amount),
  characters: ifGiven(listOf(recordId)),
  place: maybe(recordId),
  lips: maybe(flag),
  still: maybe(flag),
  sound: maybe(text),
  model: maybe(shotModel),
  line: maybe(line),
  edit: maybe(edit),
} satisfies RulesOf<ShotFields>);

export const scenePatch = closed({ music: maybe(textOf(CUE_MAX)) });

export const briefPatch = closed({
  audience: maybe(text),
  centralPoint: maybe(text),
  format: maybe(textOf(500)),
  tone: maybe(text),
  lengthSec: maybe(amountOf(0, 86_400)),
  budgetUsd: maybe(orNull(amount)),
  // What an edit expects, and its Undo brings back, may be the summaries of a whole film.
  idea: maybe(orNull(anyText)),
} satisfies RulesOf<BriefPatch>);

/**
 * What an Undo puts back, and what it expects to find. Any record counts: the desk takes only an Undo that it handed
 * out itself, and what it handed out may have been written by hand, or by a newer desk.
 */
const restored = maybe(listOf(closed({ id: recordId, record: orNull(open({})) })));
export const restoredRecords = closed({
  show: maybe(orNull(open({}))),
  characters: restored,
  productions: restored,
} satisfies RulesOf<RestoredRecords>);
