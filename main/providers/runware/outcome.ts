/*
 * Asks Runware about a task by its id and turns the answer into a running job, a ready one or an
 * error. readTask picks the row that counts, and ready finds the result in it. Nothing is
 * downloaded until the caller calls fetch.
 */
import type { TakeRemote } from "../../../shared/records.ts";
import { plainOrigin } from "../addresses.ts";
import type { JobState, ProviderContext } from "../contracts.ts";
import { download } from "../download.ts";
import { Refusal, refusesKey, TaskEnded, TaskLost } from "../failures.ts";
import { costOf, type Fields, text } from "../fields.ts";
import { said, taskProblem } from "./problems.ts";
import { ask, isAbout, isTaskId, type Rows } from "./tasks.ts";

/** What became of a task: a clip, or a picture whose answer was lost. */

async function askAbout(ctx: ProviderContext, taskUUID: string): Promise<Rows> {
  try {
    return await ask(ctx, { taskType: "getResponse", taskUUID });
  } catch (cause) {
    // A refusal that isn't about the key, such as a 404, means that the outcome can't be had any
    // more. A refused key or an outage says nothing about the task, so those errors pass on
    // unchanged.
    if (!(cause instanceof Refusal) || refusesKey(cause)) throw cause;
    const message = `Runware no longer tells this task's outcome: ${cause.message}`;
    throw new TaskLost(message, undefined, { cause });
  }
}

function ready(row: Fields, { base }: ProviderContext): JobState {
  const costUsd = costOf(row);
  const base64 = text(row.imageBase64Data);
  // The picture came inside the answer, so fetch only decodes it.
  if (base64 !== undefined) {
    return { state: "ready", costUsd, fetch: async () => Buffer.from(base64, "base64") };
  }
  const address = text(row.videoURL) ?? text(row.imageURL);
  if (address === undefined) {
    throw new TaskLost("Runware: the task succeeded without a result.", costUsd);
  }
  // An address of the storage, which must not see the key.
  const fetch = () => download(address, {}, undefined, plainOrigin(base));
  return { state: "ready", costUsd, fetch };
}

export async function readTask(
  ctx: ProviderContext,
  { id }: Pick<TakeRemote, "id">,
): Promise<JobState> {
  if (!isTaskId(id)) throw new Refusal("Invalid Runware task id; no key sent.");
  const { results, errors } = await askAbout(ctx, id);
  const rows = results.filter(isAbout(id));
  const problem = errors.find(isAbout(id));
  // Once the task has a row, the row's status decides and the problem only lends its words.
  if (problem && rows.length === 0) throw taskProblem(problem);
  // A success outranks the rows before it: processing followed by success is ready. Without a row
  // the phase falls back to processing, so the task counts as running.
  const row = rows.find(({ status }) => status === "success") ?? rows[0] ?? {};
  const phase = text(row.status) ?? "processing";
  if (phase === "error") throw new TaskEnded(said(problem), costOf(row));
  return phase === "success" ? ready(row, ctx) : { state: "running", phase };
}
