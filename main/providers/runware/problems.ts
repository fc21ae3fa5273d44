import { Refusal, TaskEnded, TaskLost, Uncertain } from "../failures.ts";
import { costOf, type Fields, text } from "../fields.ts";
import { scrub } from "../scrub.ts";

/** What Runware's error rows say of a task and its money. */

const KEY_REFUSED = /apikey|unauthori[sz]ed|forbidden|permission/i;
const PASSING = /timeout|overload|ratelimit|rate_limit|internal|unavailable|server|busy/i;
const NOT_FOUND = /notfound/i;
const GENERATIONS: readonly unknown[] = ["imageInference", "videoInference"];

const SAID_MAX = 400;

export function said(problem: Fields = {}): string {
  const message = text(problem.message);
  const words = `Runware: ${codeOf(problem) || "error"}${message ? ` — ${message}` : ""}`;
  return scrub(words.slice(0, SAID_MAX));
}

const codeOf = ({ code }: Fields): string => text(code) ?? "";

/** Trouble without a name may pass as well. */
const isPassing = (problem: Fields): boolean =>
  codeOf(problem) === "" || PASSING.test(codeOf(problem));

/** What the answer to a task that was just sent makes of it. */
export function submitProblem(problem: Fields): Error {
  const words = said(problem);
  const charged = costOf(problem) || undefined;
  if (isPassing(problem)) {
    return new Uncertain(`${words} — Mivo asks about it, nothing is sent again.`, charged);
  }
  if (charged !== undefined) return new TaskEnded(words, charged);
  return new Refusal(words, KEY_REFUSED.test(codeOf(problem)) ? 401 : undefined);
}

/** What a later answer about a task makes of it. */
export function taskProblem(problem: Fields): Error {
  const words = said(problem);
  const code = codeOf(problem);
  if (NOT_FOUND.test(code)) return new TaskLost(`Runware does not know this task: ${words}`);
  if (KEY_REFUSED.test(code)) return new Refusal(`Runware 401: ${words}`, 401);
  // An error of the question leaves the task itself open.
  return GENERATIONS.includes(problem.taskType) && !isPassing(problem)
    ? new TaskEnded(words, costOf(problem))
    : new Error(words);
}
