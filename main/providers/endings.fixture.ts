import { Refusal, TaskEnded, Uncertain } from "./failures.ts";

/** How a call to a provider ended, in one line: its answer, or the failure's class, status, cost and words. */
export async function ending(asked: Promise<unknown>): Promise<string> {
  try {
    return JSON.stringify(await asked, readableBytes);
  } catch (error) {
    if (!(error instanceof Error)) throw error;
    const status = error instanceof Refusal && error.status ? ` ${error.status}` : "";
    const spent = error instanceof Uncertain || error instanceof TaskEnded ? error.cost : undefined;
    return `${error.name}${status}${spent === undefined ? "" : ` $${spent}`}: ${error.message}`;
  }
}

function readableBytes(this: unknown, key: string, value: unknown): unknown {
  const raw = Object(this)[key];
  return raw instanceof Uint8Array ? Buffer.from(raw).toString() : value;
}
