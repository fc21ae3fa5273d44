import { readBody } from "../body.ts";
import type { ProviderContext } from "../contracts.ts";
import { type Fields, objects, text } from "../fields.ts";
import { bearer, headersOf, refusedOrFailed } from "../http.ts";
import { exchange } from "../transport.ts";
import { said } from "./problems.ts";

/**
 * Runware's one way of asking: a list of tasks, posted to one address. The answer holds rows of results and rows
 * of errors.
 */

export const RUNWARE = "Runware";

const FREE_MS = 20_000;

/** The desk draws the id of each task, and can ask about it by that id whatever became of the answer. */
const TASK_ID = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

export const isTaskId = (id: string): boolean => TASK_ID.test(id);

export interface Rows {
  results: Fields[];
  errors: Fields[];
}

export const rowsOf = ({ data, errors, error }: Fields): Rows => ({
  results: objects(data),
  errors: objects(Array.isArray(errors) ? errors : [error]),
});

/** A row that names no task speaks of the one that was asked. */
export const isAbout =
  (taskUUID: string) =>
  (row: Fields): boolean =>
    (text(row.taskUUID) ?? taskUUID) === taskUUID;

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
  const message = `Runware ${response.status}: ${said(rows.errors[0])}`;
  throw refusedOrFailed(response.status, message);
}
