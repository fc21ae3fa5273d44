import { crewOf } from "../../../shared/crews/reading.ts";
import type { Show } from "../../../shared/records.ts";
import type { AgentTask } from "../../../shared/task.ts";
import { promptBytes } from "../../../shared/writer/measures.ts";
import type { TaskContext } from "../types.ts";
import { showOf } from "./material.ts";

/** How long the writer's answers may be, in tokens. */

export const SHOW_TOKENS_PER_SECOND = 60;
const FILM_TOKENS_PER_SECOND = 190;
/** Its words, what the shots say beside them, and the writer's thinking. A plan only sums up its scenes. */
const TOKENS_PER_SCRIPT_BYTE = { shots: 2, plan: 0.5 };
/** No model is asked for a longer episode or film. */
const WRITER_ANSWER_MAX = 128_000;
const FILM_PLAN_TOKENS = 16_000;

/** The most that an answer may take, where that does not follow from the show's length. */
export const AGENT_MAX_TOKENS = { show: 8000, recap: 1500, watch: 30_000, originality: 6000 };

/** The least room that an answer needs. */
export const AGENT_MIN_ANSWER: Readonly<Record<AgentTask["task"], number>> = {
  show: 2000,
  episode: 2500,
  rewrite: 2500,
  recap: 300,
  watch: 300,
  originality: 300,
};

const directedCap = ({ targetSec }: Show): number =>
  Math.min(WRITER_ANSWER_MAX, Math.ceil(targetSec * FILM_TOKENS_PER_SECOND + 4000));

/** A pasted script is as long as it is, however short a film was asked for. */
function withScript({ pasted, idea }: Show, cap: number, perByte: number): number {
  const room = pasted ? Math.ceil(promptBytes(idea) * perByte) : 0;
  return Math.min(WRITER_ANSWER_MAX, Math.max(cap, room));
}

export const filmPlanCap = (show: Show): number =>
  withScript(show, FILM_PLAN_TOKENS, TOKENS_PER_SCRIPT_BYTE.plan);

export function filmCap(context: TaskContext): number {
  const show = showOf(context);
  return withScript(show, directedCap(show), TOKENS_PER_SCRIPT_BYTE.shots);
}

/** Shots that the crew directs are described as fully as a film's. */
export function episodeCap(context: TaskContext): number {
  const show = showOf(context);
  return crewOf(show).shots === "directed"
    ? directedCap(show)
    : Math.ceil(show.targetSec * SHOW_TOKENS_PER_SECOND + 2500);
}
