import { reasonOf } from "../../store/recordFiles.ts";
import { readBody } from "../body.ts";
import type { ProviderContext } from "../contracts.ts";
import { Refusal, TaskEnded, TaskLost, Uncertain } from "../failures.ts";
import { costOf, type Fields, isFields, objects, text } from "../fields.ts";
import { bearer, headersOf, postPaid, refusedOrFailed } from "../http.ts";
import { refusalReason } from "../refusalReasons.ts";
import { saidIn, scrub } from "../scrub.ts";
import { exchange } from "../transport.ts";

/**
 * Runware's one way of asking: a list of tasks, posted to one address. The answer holds rows of results and rows
 * of errors.
 */

const RUNWARE = "Runware";

/** The desk draws the id of each task, and can ask about it by that id whatever became of the answer. */
const TASK_ID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

export const isTaskId = (id: string): boolean => TASK_ID.test(id);

/* Rows */

export interface Rows {
  results: Fields[];
  errors: Fields[];
}

/** A failed task may give its reason in its own row. */
export function rowsOf({ data, errors, error }: Fields): Rows {
  const results = objects(data);
  const within = results.flatMap(({ error: reason, ...row }) =>
    isFields(reason) ? [{ ...row, ...reason }] : [],
  );
  return { results, errors: [...objects(Array.isArray(errors) ? errors : [error]), ...within] };
}

/** A row that names no task speaks of the one that was asked. */
export const isAbout =
  (taskUUID: string) =>
  (row: Fields): boolean =>
    (text(row.taskUUID) ?? taskUUID) === taskUUID;

/* Errors */

const KEY_REFUSED =
  /apikey|unauthori[sz]ed|forbidden|permission|authentication|credentials|tokenexpired|suspended/i;
const PASSING = /timeout|overload|ratelimit|rate_limit|internal|unavailable|server|busy/i;
const NOT_KNOWN = /notfound|taskexpired/i;
const GENERATIONS: readonly unknown[] = ["imageInference", "videoInference"];

const SAID_MAX = 400;

function said(problem: Fields = {}): string {
  const message = text(problem.message);
  const words = `Runware: ${codeOf(problem) || "error"}${message ? ` — ${message}` : ""}`;
  return scrub(words.slice(0, SAID_MAX));
}

const codeOf = ({ code }: Fields): string => text(code) ?? "";

/** Trouble without a name may pass as well. */
const isPassing = (problem: Fields): boolean =>
  codeOf(problem) === "" || PASSING.test(codeOf(problem));

export const taskEnded = (problem: Fields | undefined, costUsd: number | undefined): TaskEnded =>
  new TaskEnded(said(problem), costUsd, { said: problem && saidIn({ error: problem }) });

/** What the answer to a task that was just sent makes of it. */
export function submitProblem(problem: Fields): Error {
  const words = said(problem);
  const charged = costOf(problem) || undefined;
  if (isPassing(problem)) {
    return new Uncertain(`${words} — Mivo asks about it, nothing is sent again.`, charged);
  }
  if (charged !== undefined) return taskEnded(problem, charged);
  const reason = refusalReason({ error: problem });
  return new Refusal(words, KEY_REFUSED.test(codeOf(problem)) ? 401 : undefined, { reason });
}

/** What a later answer about a task makes of it. */
export function taskProblem(problem: Fields): Error {
  const words = said(problem);
  const code = codeOf(problem);
  if (NOT_KNOWN.test(code)) return new TaskLost(`Runware does not know this task: ${words}`);
  if (KEY_REFUSED.test(code)) return new Refusal(`Runware 401: ${words}`, 401);
  // An error of the question leaves the task itself open.
  return GENERATIONS.includes(problem.taskType) && !isPassing(problem)
    ? taskEnded(problem, costOf(problem))
    : new Error(words);
}

/* Asking */

const FREE_MS = 20_000;

/** Asks for something that costs nothing. */
export async function ask({ key, base }: ProviderContext, task: Fields): Promise<Rows> {
  const response = await exchange(base, {
    method: "POST",
    headers: headersOf(RUNWARE, { ...bearer(key), "Content-Type": "application/json" }),
    body: JSON.stringify([task]),
    redirect: "error",
    signal: AbortSignal.timeout(FREE_MS),
  });
  const rows = rowsOf(await readBody(response));
  if (response.ok) return rows;
  const [problem = {}] = rows.errors;
  const message = `Runware ${response.status}: ${said(problem)}`;
  throw refusedOrFailed(response.status, message, { error: problem });
}

/** An answer that was paid for is never read as if nothing had been sent, whatever it holds. */
export function readPaid<T>(read: () => T): T {
  try {
    return read();
  } catch (cause) {
    if (cause instanceof Refusal || cause instanceof Uncertain || cause instanceof TaskEnded) {
      throw cause;
    }
    const message = `Runware's answer could not be read: ${reasonOf(cause)}`;
    throw new Uncertain(message, undefined, { cause });
  }
}

/** Sends a task that costs money. */
export async function sendTask<T>(
  { key, base }: ProviderContext,
  task: Fields,
  timeoutMs: number,
  read: (rows: Rows) => T,
): Promise<T> {
  const answer = await postPaid(base, bearer(key), [task], RUNWARE, timeoutMs);
  return readPaid(() => read(rowsOf(answer)));
}
