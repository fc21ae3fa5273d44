import { Refusal, Reported } from "./failures.ts";

/** How a call to a provider ended, in one line: its answer, or the failure's class, status, cost and words. */
export async function ending(asked: Promise<unknown>): Promise<string> {
  try {
    return JSON.stringify(await asked, readableBytes);
  } catch (error) {
    if (!(error instanceof Error)) throw error;
    const status = error instanceof Refusal && error.status ? ` ${error.status}` : "";
    const { cost, said } = error instanceof Reported ? error : {};
    const spent = cost === undefined ? "" : ` $${cost}`;
    const more = said === undefined || error.message.includes(said) ? "" : ` It says: ${said}`;
    return `${error.name}${status}${spent}: ${error.message}${more}`;
  }
}

function readableBytes(this: unknown, key: string, value: unknown): unknown {
  const raw = Object(this)[key];
  return raw instanceof Uint8Array ? Buffer.from(raw).toString() : value;
}
