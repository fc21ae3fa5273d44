import { setTimeout as sleep } from "node:timers/promises";
import { readBody, readEvents } from "../body.ts";
import { busyIn, createPatience } from "../busy.ts";
import { type RefusalReason, Uncertain } from "../failures.ts";
import { type Fields, isFields } from "../fields.ts";
import { headersOf, type RequestHeaders } from "../http.ts";
import { refusalReason } from "../refusalReasons.ts";
import { errorText, saidIn } from "../scrub.ts";
import type { TextRun } from "../textRun.ts";
import { failedBeforeSend, postForText, type Response } from "../transport.ts";

/**
 * A model's text as a service streams it, whatever the service's own events. Nothing was billed unless the
 * failure is `Uncertain`.
 */

/** For the whole exchange, when nobody can stop it. */
const ANSWER_MS = 300_000;

export interface Patience {
  /** The run's own stop. */
  signal?: AbortSignal | undefined;
  /** How long the service may say nothing, before its answer and within it. */
  silenceMs?: number | undefined;
}

export interface TextRequest extends Patience {
  /** The service's name, as the creator reads it. */
  provider: string;
  url: string;
  headers: RequestHeaders;
  body: Fields;
}

/**
 * How far an event brings an answer. Of one that is said every word is there, and its service has yet to say that it is
 * whole; what it costs may still follow a whole one, nothing one that is over.
 */
export type Heard = "part" | "said" | "whole" | "over";

export interface Wire {
  /** Takes an event into the run. */
  hear(event: Fields, run: TextRun): Heard;
  /** What ends the stream without being an event. */
  endMark?: string;
}

async function send(request: TextRequest): Promise<Response> {
  const { provider, url, signal, silenceMs } = request;
  const headers = headersOf(provider, request.headers);
  headers.set("Content-Type", "application/json");
  const post = {
    headers,
    body: JSON.stringify(request.body),
    signal: signal ?? AbortSignal.timeout(ANSWER_MS),
  };
  try {
    return await postForText(url, post, silenceMs);
  } catch (cause) {
    signal?.throwIfAborted();
    throw failedBeforeSend(cause)
      ? new Error(`${provider}: could not reach the service.`, { cause })
      : new Uncertain(`${provider}: the answer was lost after the request left.`, undefined, {
          cause,
        });
  }
}

/** What the window says in words of its own. */
const SENTENCES: Partial<Record<RefusalReason, string>> = {
  creditHeld: "other requests hold the credit.",
  limitSet: "a limit that somebody set is reached.",
};

/** A gateway's own words say nothing of what the service behind it did with the request. */
async function refusalOf(response: Response, { provider, signal }: TextRequest): Promise<Error> {
  const told = await readBody(response).catch(() => {
    signal?.throwIfAborted();
    return { message: "the service did not finish saying why." };
  });
  const reason = refusalReason(told);
  const sentence = reason && SENTENCES[reason];
  const message = sentence
    ? `${provider}: ${sentence}`
    : errorText(provider, response.status, told);
  const busy = busyIn(response, told, message);
  if (busy) return busy;
  return response.status < 500 || isError(told)
    ? new Error(message)
    : new Uncertain(`${message} — the request may have been processed.`);
}

/** A stop during the wait ends with the refusal: nothing was billed. */
async function sendUntilTaken(request: TextRequest): Promise<AsyncIterable<Uint8Array>> {
  const waitAfter = createPatience(Date.now);
  for (;;) {
    const response = await send(request);
    if (response.ok && response.body) return response.body;
    const refusal = await refusalOf(response, request);
    const ms = waitAfter(refusal);
    if (ms === undefined) throw refusal;
    await sleep(ms, undefined, { ref: false, signal: request.signal }).catch(() => {
      throw refusal;
    });
  }
}

/** Services mix other lines in between: what is no record is passed over. */
function eventOf(data: string): Fields | undefined {
  try {
    const event: unknown = JSON.parse(data);
    return isFields(event) ? event : undefined;
  } catch {
    return undefined;
  }
}

const isError = ({ type, error }: Fields): boolean => type === "error" || Boolean(error);

const errorOf = (provider: string, event: Fields): string =>
  `${provider}: ${saidIn(event) ?? "stream error"}`;

export async function streamAnswer(request: TextRequest, wire: Wire): Promise<TextRun> {
  const { provider, signal } = request;
  const body = await sendUntilTaken(request);
  const run: TextRun = { text: "", tokens: {} };
  const open = (message: string, cause?: unknown) => new Uncertain(message, run.costUsd, { cause });
  let begun = false;
  let said = false;
  let whole = false;
  let failed: Fields | undefined;
  /** What came before the first event. */
  let head = "";
  async function* noted(body: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
    for await (const chunk of body) {
      if (!begun) head += Buffer.from(chunk).toString();
      yield chunk;
    }
  }
  try {
    for await (const data of readEvents(noted(body), { last: false })) {
      // The service may keep the connection after its last word.
      if (data === wire.endMark) {
        whole = true;
        break;
      }
      const event = eventOf(data);
      if (!event) continue;
      if (isError(event)) {
        if (!whole) failed = event;
        break;
      }
      begun = true;
      const heard = wire.hear(event, run);
      said ||= heard !== "part";
      whole ||= heard === "whole" || heard === "over";
      if (heard === "over") break;
    }
  } catch (cause) {
    // Nothing is missing from an answer that had said its last word: a stop only ends the wait for what follows.
    whole ||= said && signal?.aborted === true;
    if (!whole) {
      signal?.throwIfAborted();
      throw open(`${provider}: the connection dropped during the answer.`, cause);
    }
  }
  // A service that fails at once may say so in a record alone, with status 200 too.
  const alone = begun ? undefined : eventOf(head);
  if (alone && isError(alone)) failed = alone;
  if (failed) {
    const message = errorOf(provider, failed);
    throw begun ? open(message) : new Error(message);
  }
  if (!whole) throw open(`${provider}: the answer was cut off before its end.`);
  return run;
}
