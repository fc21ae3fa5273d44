import type { Shot, Show } from "../../../shared/records.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { planMeasures } from "../../../shared/writer/measures.ts";
import { episodeLength, SHOWS_PLACES, seasonShots } from "../prompts/season.ts";
import { TIME_TO_SAY } from "../prompts/sections.ts";
import {
  answerLine,
  NEWCOMERS_SHAPE,
  newcomersRule,
  shotShape,
  shotsAnswerLine,
  WORLD_RULES,
  WORLD_SHAPE,
} from "../prompts/shapes.ts";
import type { TaskContext, WriterPlan } from "../types.ts";
import { planFilm, planFilmShots } from "./film.ts";
import { showOf } from "./material.ts";
import { AGENT_MAX_TOKENS, episodeCap } from "./tokens.ts";
import { writingPlan } from "./writing.ts";

/** Asks for a season's plan, and for its episodes. */

const SERIAL = {
  endings: "Every episode of the plan has a hook and a cliffhanger.",
  ending: "with a hook and a cliffhanger of its own",
  beat: { n: 1, title: "", summary: "", hook: "", cliffhanger: "" },
};
const EPISODIC = {
  endings: "There are no cliffhangers: each episode ends on a button.",
  ending: "ending on a button of its own",
  beat: { n: 1, title: "", summary: "" },
};

/** Whether the episodes hang together by their ends, or each stands alone. */
const endingsOf = ({ format }: Show) => (format === "vertical" ? SERIAL : EPISODIC);

/** A season of 60 episodes has to fit the cap of its plan, in every language and after some thinking. */
const SEASON_WORDS = 2100;
const BEAT_WORDS_MAX = 100;

export function planShow(context: TaskContext): WriterPlan {
  const show = showOf(context);
  if (FORMATS[show.format].plan === "scenes") return planFilm(context);
  const { endings, beat } = endingsOf(show);
  const { beats } = planMeasures(show);
  const words = Math.min(BEAT_WORDS_MAX, Math.round(SEASON_WORDS / beats));
  const request = [
    `Plan ${beats} episodes, numbered from 1, each in at most ${words} words in all, so that the whole season fits the answer.`,
    endings,
    ...WORLD_RULES,
    answerLine({ title: "", logline: "", plan: [beat], ...WORLD_SHAPE }),
  ];
  return writingPlan(context, "show", request, AGENT_MAX_TOKENS.show);
}

export function planEpisode(context: TaskContext, n: number): WriterPlan {
  const show = showOf(context);
  if (FORMATS[show.format].plan === "scenes") return planFilmShots(context);
  const { targetSec, pasted } = show;
  const before = n > 1 ? lastShots(context) : undefined;
  const request = [
    beatLine(show, n),
    `Story so far: ${storySoFar(show, n)}`,
    ...(before ? [`The last three shots of the previous episode: ${JSON.stringify(before)}`] : []),
    `Write enough shots to fill ${episodeLength(show)}, each within the shot's bounds${
      pasted
        ? "."
        : `: their seconds add up to ${targetSec}, within ten percent, and never fall short of it by more.`
    }`,
    ...seasonShots(show),
    TIME_TO_SAY,
    SHOWS_PLACES,
    newcomersRule("the episode"),
    shotsAnswerLine({
      n,
      title: "",
      logline: "",
      newCast: NEWCOMERS_SHAPE,
      shots: [shotShape(show)],
    }),
  ];
  return writingPlan(context, "episode", request, episodeCap(context));
}

const lastShots = ({ production }: TaskContext): Shot[] | undefined =>
  production?.sequences.flatMap(({ shots }) => shots).slice(-3);

function beatLine(show: Show, n: number): string {
  const { plan } = show;
  if (plan.some((beat) => beat.n === n)) {
    const beats = plan.filter((beat) => Math.abs(beat.n - n) <= 1);
    return `Write episode ${n}, from its plan beat and its neighbours: ${JSON.stringify(beats)}`;
  }
  const last = JSON.stringify(plan.slice(-2));
  return `Write episode ${n}. The plan stops before it: carry the story on from the story so far and from the last two planned beats, ${last}, toward the show's logline, ${endingsOf(show).ending}.`;
}

/** Until somebody has the story so far written, the plan tells it. */
function storySoFar({ storySoFar: told = "", plan }: Show, n: number): string {
  if (told.trim() !== "") return told;
  const earlier = plan.filter((beat) => beat.n < n);
  if (earlier.length === 0) return "None yet.";
  const beats = earlier.map((beat) => `${beat.n} «${beat.title}» ${beat.summary}`);
  return `As planned; the episodes as they were written may differ in detail. ${beats.join(" ")}`;
}
