/*
 * Prices an episode that nobody has written, by inventing a show, a cast and shots of typical
 * length and handing them to the same `workPlan` that returns the work of a production. Shots that
 * would cost the same are planned once and carry a count. `typicalEpisodeCosts` then prices each
 * piece of work, multiplies it by the count of its shot, and sorts the film into lines, wides and
 * the rest. The ids tie it together: shots name the cast and the places by number, and the work
 * leads back to its shot by the shot's id.
 */
import type { Catalog } from "../../shared/catalog/types.ts";
import { DEFAULT_MODELS, DEFAULT_RESOLUTION } from "../../shared/crews/crews.ts";
import { type CrewReading, crewOf } from "../../shared/crews/reading.ts";
import type {
  Character,
  ClipResolution,
  Crew,
  FormatId,
  Production,
  Shot,
  Show,
  ShowModels,
} from "../../shared/records.ts";
import { filmTemplate } from "../../shared/show/film.ts";
import { FORMATS } from "../../shared/show/formats.ts";
import { type WorkItem, type WorkPlan, workPlan } from "./plan.ts";
import { requestUsd, retakesOf, sumUsd } from "./prices.ts";

/** What an episode costs before there is a show: the plan of an invented one, of typical length in every part. */

export interface TypicalAsk {
  format: FormatId;
  catalog: Catalog;
  /**
   * Left out, the show gets no `crew` member at all, and `crewOf` reads the show as it is.
   */
  crew?: Crew | undefined;
  /**
   * Left out, it is the target length of the format.
   */
  targetSec?: number | undefined;
  /**
   * Goes before the resolution the crew starts with, which goes before the default.
   */
  resolution?: ClipResolution | undefined;
  /** The show's own choices of models. */
  models?: ShowModels | undefined;
}

/** Filler text: prices follow the length of prompts and lines. */
const repeatWord = (count: number, word: string): string => Array(count).fill(word).join(" ");

/**
 * The id has to be `char_` and the number, since `typicalShots` names its speakers that way. Two
 * images are there from the start, as for a lead already drawn.
 */
const lead = (n: number, name: string, voiceId: string): Character => ({
  id: `char_${n}`,
  name,
  role: "A lead",
  look: repeatWord(30, "look"),
  personality: "Proud",
  voice: {
    provider: "openrouter",
    voiceId: voiceId.toLowerCase(),
    name: voiceId,
    model: DEFAULT_MODELS.voice,
  },
  images: [`media/cast-${n}.png`, `media/cast-${n}-body.png`],
  status: "approved",
  by: "agent",
  tags: [],
  createdAt: "",
  updatedAt: "",
});

/**
 * Exactly the numbers 0 and 1, because the shots take turns between them with `n % 2`.
 */
const typicalCast = (): Character[] => [lead(0, "Mara", "Sarah"), lead(1, "Julian", "George")];

/**
 * Numbered like the cast: the shots of `char_0` are at `place_0`, those of `char_1` at `place_1`.
 */
const place = (n: number, name: string) => ({
  id: `place_${n}`,
  name,
  look: repeatWord(30, "place"),
  picture: `media/place-${n}.png`,
});

/**
 * Optional members are spread in only when they have a value, so that a missing one is absent and
 * not present as undefined.
 */
function typicalShow(ask: TypicalAsk, targetSec: number): Show {
  const { format, crew, resolution, models } = ask;
  const { seasonSize } = FORMATS[format];
  return {
    format,
    title: "A typical episode",
    logline: "",
    idea: "",
    style: "photoreal",
    language: "en",
    targetSec,
    ...(seasonSize !== undefined && { seasonSize }),
    plan: [],
    places: [place(0, "The hall"), place(1, "The street")],
    look: "media/look.png",
    resolution: resolution ?? crew?.starts?.resolution ?? DEFAULT_RESOLUTION,
    ...(crew && { crew }),
    ...(models && { models }),
  };
}

const ACTION = repeatWord(25, "action");
/**
 * Ten words of four letters and nine spaces make 49 characters; a longer line would raise the
 * price of the voices.
 */
const LINE = repeatWord(10, "word");
/**
 * For all formats but film, whose template brings a share of its own.
 */
const SPOKEN_SHARE = 0.7;
/**
 * Counted from shot 0, so the first shot is wide, and 21 shots have four.
 */
const WIDE_EVERY = 6;

/** How many shots there are, how long each is, and how many have a line. */
function paceOf(format: FormatId, targetSec: number, crew: CrewReading) {
  const { shotSec } = FORMATS[format];
  const film = format === "film" ? filmTemplate(targetSec) : undefined;
  const storySec = film?.storySec ?? targetSec;
  // The crew's own pace wins, then the film template's, then the middle of the format's range.
  const averageSec = crew.averageShotSec ?? film?.averageShotSec ?? (shotSec.min + shotSec.max) / 2;
  // At least one shot, so that the division below has no zero in it, however short the target is.
  const shots = Math.max(1, Math.round(storySec / averageSec));
  const spoken = film ? Math.min(1, 2 * film.spokenShare) : SPOKEN_SHARE;
  // The seconds are worked out again from the rounded number, so that the shots fill the story
  // exactly: 75 s in 21 shots are 3.57 s each, not the 3.5 asked for.
  return { shots, seconds: storySec / shots, lines: Math.round(shots * spoken) };
}

interface TypicalShot {
  shot: Shot;
  /** How many shots of the episode cost the same as this one. */
  count: number;
}

/** One shot of each kind: a long film has hundreds, and few that differ. */
function typicalShots(format: FormatId, targetSec: number, crew: CrewReading): TypicalShot[] {
  const { shots, seconds, lines } = paceOf(format, targetSec, crew);
  // Spreads the lines evenly. With 15 lines in 21 shots the step is 1.4, which gives shots 0, 1,
  // 2, 4, 5, 7 and so on. There are never more lines than shots, so no shot comes up twice.
  const spoken = Array.from({ length: lines }, (_, n) => Math.floor((n * shots) / lines));
  const isWide = (n: number): boolean => n % WIDE_EVERY === 0;
  const close = spoken.filter((n) => !isWide(n));
  // Key lines go to close shots. Only when every line falls on a wide one, as in an episode of a
  // single shot, are the wide ones used.
  const faces = close.length > 0 ? close : spoken;
  // The first, the middle and the last: shots 1, 9 and 19 of those 21. With few lines they may be
  // the same shot, which the set below counts once; with none they are undefined, which matches no
  // shot.
  const keyLines = [faces[0], faces[Math.floor(faces.length / 2)], faces.at(-1)];
  const inSync = new Set(crew.framing === "face" ? keyLines : []);
  const withLine = new Set(spoken);

  // Holds twelve kinds at most: two leads, two sizes, and no line, a line or a key line.
  const kinds = new Map<string, TypicalShot>();
  for (let n = 0; n < shots; n++) {
    const who = n % 2;
    const size = isWide(n) ? "wide" : "close";
    // Has to name everything in which two shots may differ in price. What is missing here would be
    // priced as in the first shot of its kind.
    const kind = [who, size, withLine.has(n), inSync.has(n)].join();
    const alike = kinds.get(kind);
    if (alike) alike.count++;
    else {
      // The first shot of a kind stands for the rest, and its id is what the costs later look the
      // count up by.
      const characterId = `char_${who}`;
      const shot: Shot = {
        id: `shot_${n}`,
        description: ACTION,
        prompt: "",
        durationSec: seconds,
        camera: "Close-up, slow push-in",
        size,
        characters: [characterId],
        place: `place_${who}`,
        takes: [],
        status: "planned",
        picture: `media/still-${n}.png`,
        ...(withLine.has(n) && { line: { characterId, text: LINE, delivery: "low" } }),
        ...(inSync.has(n) && { lips: true }),
      };
      kinds.set(kind, { shot, count: 1 });
    }
  }
  return [...kinds.values()];
}

const typicalProduction = (format: FormatId, targetSec: number, shots: Shot[]): Production => ({
  id: "prod_typical",
  episode: 1,
  title: "",
  logline: "",
  status: "producing",
  brief: { audience: "", centralPoint: "", tone: "", format, lengthSec: targetSec },
  scripts: [],
  sequences: [{ id: "seq_0", title: "", summary: "", shots }],
  notes: [],
  createdAt: "",
  updatedAt: "",
});

export interface TypicalEpisode {
  /**
   * Covers one shot of each kind, so its prices are those of an episode only after multiplying by
   * `count`.
   */
  work: WorkPlan;
  shots: TypicalShot[];
}

export function typicalEpisode(ask: TypicalAsk): TypicalEpisode {
  const { format, catalog } = ask;
  const targetSec = ask.targetSec ?? FORMATS[format].targetSec;
  const show = typicalShow(ask, targetSec);
  // Reads the crew from the finished show, not from the ask, so that a missing crew is settled in
  // one place.
  const shots = typicalShots(format, targetSec, crewOf(show));
  const production = typicalProduction(
    format,
    targetSec,
    shots.map(({ shot }) => shot),
  );
  const context = { show, characters: typicalCast(), catalog };
  return { work: workPlan(context, production, []), shots };
}

/** In dollars; null where one of the takes has no readable price. */
export interface TypicalCosts {
  image: number | null;
  /** The clips that are neither in sync nor wide. */
  video: number | null;
  /**
   * The clips in sync with a key line, wide or not.
   */
  lines: number | null;
  wides: number | null;
  voicesAndMusic: number | null;
  /**
   * Worked out from the price of all the film and the number of clips.
   */
  retakes: number | null;
  /** All of the above. */
  episode: number | null;
  /** The look, the cast and the places: drawn once for a show. */
  prep: number | null;
}

export function typicalEpisodeCosts(ask: TypicalAsk): TypicalCosts {
  const { work, shots } = typicalEpisode(ask);
  // Keyed by the id of the shot that stands for its kind.
  const counts = new Map(shots.map(({ shot, count }) => [shot.id, count]));
  const wide = new Set(shots.flatMap(({ shot }) => (shot.size === "wide" ? shot.id : [])));

  const usdOf = (items: readonly WorkItem[]): number | null =>
    sumUsd(
      items.map(({ request }) => {
        const usd = requestUsd(request, ask.catalog);
        // A missing price has to stay null, as null times a count would be 0 and pass for free.
        // Work that belongs to no shot, such as the music, counts once.
        return usd === null ? null : usd * (counts.get(request.links?.shotId ?? "") ?? 1);
      }),
    );
  const isLine = ({ request: { links } }: WorkItem): boolean => links?.role === "lips";
  const isWide = ({ request: { links } }: WorkItem): boolean => wide.has(links?.shotId ?? "");
  // The lines are taken out before the wides are, so a wide shot in sync is counted under `lines`
  // alone, and every clip lands in just one of the three sums.
  const silent = work.film.filter((item) => !isLine(item));
  // The shots of the whole episode, not the kinds: 15 in an episode of 60 s at 4 s each.
  const clips = shots.reduce((sum, { count }) => sum + count, 0);
  const costs = {
    image: usdOf(work.board),
    video: usdOf(silent.filter((item) => !isWide(item))),
    lines: usdOf(work.film.filter(isLine)),
    wides: usdOf(silent.filter(isWide)),
    voicesAndMusic: usdOf([...work.reads, ...(work.music ? [work.music] : [])]),
    retakes: retakesOf(usdOf(work.film), clips),
  };
  // Everything in `costs` goes into the episode, so `prep`, which is paid once for a show, is
  // added only afterwards.
  return { ...costs, episode: sumUsd(Object.values(costs)), prep: usdOf(work.prep) };
}
