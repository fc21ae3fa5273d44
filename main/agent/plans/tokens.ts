import { crewOf } from "../../../shared/crews/reading.ts";
import type { Show } from "../../../shared/records.ts";
import type { AgentTask } from "../../../shared/task.ts";
import { promptBytes } from "../../../shared/writer/measures.ts";
import type { TaskContext } from "../types.ts";
import { showOf } from "./material.ts";

/** How long the writer's answers may be, in tokens. */

export const SHOW_TOKENS_PER_SECOND = 60;
const FILM_TOKENS_PER_SECOND = 190;
/** Its words, what the shots say beside them, and the writer's thinking. */
const TOKENS_PER_SCRIPT_BYTE = 2;
/** No model is asked for a longer episode or film. */
const WRITER_ANSWER_MAX = 128_000;
export const FILM_PLAN_TOKENS = 16_000;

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

/** A script comes back whole in its film's shots, however short a film was asked for. */
export function filmCap(context: TaskContext): number {
  const show = showOf(context);
  const cap = directedCap(show);
  if (!show.pasted) return cap;
  const room = promptBytes(show.idea) * TOKENS_PER_SCRIPT_BYTE;
  return Math.min(WRITER_ANSWER_MAX, Math.max(cap, room));
}

/** Shots that the crew directs are described as fully as a film's. */
export function episodeCap(context: TaskContext): number {
  const show = showOf(context);
  return crewOf(show).shots === "directed"
    ? directedCap(show)
    : Math.ceil(show.targetSec * SHOW_TOKENS_PER_SECOND + 2500);
}
