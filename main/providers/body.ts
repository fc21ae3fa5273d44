import { Refusal } from "./failures.ts";
import { type Fields, isFields } from "./fields.ts";

/** Reading the body of an answer. Each reader fails with the transport's failure when the body is cut short. */

interface Body {
  readonly headers: { get(name: string): string | null };
  readonly body: AsyncIterable<Uint8Array> | null;
}

const RESPONSE_MAX = 400;
const SHORT_MAX = 16 * 1024;
/** Far more than any output has: a body without an end would fill the memory. */
const BYTES_MAX = 1_000_000_000;

/** An answer as a record, whatever the service sent. */
export function answerIn(body: Uint8Array): Fields {
  const text = new TextDecoder().decode(body);
  try {
    const value: unknown = JSON.parse(text);
    return isFields(value) ? value : { value };
  } catch {
    return { response: text.slice(0, RESPONSE_MAX) };
  }
}

export const readBody = async (answer: Body): Promise<Fields> => answerIn(await readBytes(answer));

/** The bytes, read straight into their place: a clip of hundreds of megabytes is not held twice. */
export async function readBytes({ headers, body }: Body, most = BYTES_MAX): Promise<Uint8Array> {
  const announced = Number(headers.get("content-length")) || 0;
  let bytes = Buffer.allocUnsafe(Math.min(announced || 64 * 1024, most));
  let length = 0;
  for await (const chunk of body ?? []) {
    if (Math.max(announced, length + chunk.length) > most) {
      throw new Refusal("The service sent more than any output holds.");
    }
    if (length + chunk.length > bytes.length) {
      const larger = Buffer.allocUnsafe(Math.max(2 * bytes.length, length + chunk.length));
      larger.set(bytes.subarray(0, length));
      bytes = larger;
    }
    bytes.set(chunk, length);
    length += chunk.length;
  }
  return bytes.subarray(0, length);
}

/** The text of an answer that is expected to be short. Undefined: it is longer, and the rest is left where it is. */
export async function readShort({ body }: Pick<Body, "body">): Promise<string | undefined> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of body ?? []) {
    length += chunk.length;
    if (length > SHORT_MAX) return undefined;
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString();
}

/**
 * The lines of a stream as they arrive. A stream that breaks off leaves half a line: `last` says whether
 * what follows the last line feed counts.
 */
export async function* readLines(
  body: AsyncIterable<Uint8Array>,
  { last }: { last: boolean },
): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  let rest = "";
  for await (const chunk of body) {
    const text = decoder.decode(chunk, { stream: true });
    rest += text;
    // A piece of music is one line of megabytes, in many chunks.
    if (!text.includes("\n")) continue;
    const lines = rest.split("\n");
    rest = lines.pop() ?? "";
    yield* lines;
  }
  rest += decoder.decode();
  if (last && rest !== "") yield rest;
}

/** The data of server-sent events, one text for each. */
export async function* readEvents(
  body: AsyncIterable<Uint8Array>,
  { last }: { last: boolean },
): AsyncGenerator<string> {
  for await (const line of readLines(body, { last })) {
    const event = line.trim();
    if (event.startsWith("data:")) yield event.slice("data:".length).trim();
  }
}
