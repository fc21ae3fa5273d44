import { reasonOf } from "../../store/recordFiles.ts";
import type { ProviderContext } from "../contracts.ts";
import { Refusal, TaskEnded, Uncertain } from "../failures.ts";
import type { Fields } from "../fields.ts";
import { bearer, postPaid } from "../http.ts";
import { isTaskId, type Rows, RUNWARE, rowsOf } from "./tasks.ts";

/** Sending a task that costs money. */

export function checkTaskId(taskUUID: string): void {
  if (!isTaskId(taskUUID)) {
    throw new Refusal("Runware needs a UUID v4 for its task; nothing was sent.");
  }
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

export async function sendTask<T>(
  { key, base }: ProviderContext,
  task: Fields,
  timeoutMs: number,
  read: (rows: Rows) => T,
): Promise<T> {
  const answer = await postPaid(base, bearer(key), [task], RUNWARE, timeoutMs);
  return readPaid(() => read(rowsOf(answer)));
}
