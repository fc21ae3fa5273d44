import type { FormData } from "undici";
import { answerIn, readBody, readBytes } from "./body.ts";
import { busyIn } from "./busy.ts";
import type { Made } from "./contracts.ts";
import { Refusal, Uncertain } from "./failures.ts";
import { costOf, type Fields } from "./fields.ts";
import { refusalReason } from "./refusalReasons.ts";
import { errorText, saidIn } from "./scrub.ts";
import {
  exchange,
  failedBeforeSend,
  isUnanswered,
  patience,
  postForMedia,
  type Response,
} from "./transport.ts";

/** The requests to a provider's service: however one ends, its failure says whether money may have been spent. */

const READ_MS = 20_000;
const MEDIA_MS = 300_000;

export type RequestHeaders = Readonly<Record<string, string>>;

export const bearer = (key: string): RequestHeaders => ({ Authorization: `Bearer ${key}` });

/**
 * A key that no request can carry: the client's own error would quote it, and read as a request that was lost.
 */
export function headersOf(provider: string, headers: RequestHeaders): Headers {
  try {
    return new Headers(headers);
  } catch {
    throw new Error(
      `${provider}: the key holds characters that no request can carry; nothing was sent. Paste the key again.`,
    );
  }
}

/** The same request may be answered another time. */
const TRY_LATER: readonly number[] = [408, 421, 425, 429];

/** What a status outside 200 to 299 means where no server error can have cost anything. */
export function refusedOrFailed(status: number, message: string, answer: Fields): Error {
  return status >= 400 && status < 500 && !TRY_LATER.includes(status)
    ? new Refusal(message, status, { reason: refusalReason(answer) })
    : new Error(message);
}

/** A free read. It costs nothing however it fails. */
export async function getJson(
  url: string,
  headers: RequestHeaders,
  provider: string,
  timeoutMs = READ_MS,
  words: typeof errorText = errorText,
): Promise<Fields> {
  const response = await exchange(url, {
    headers: headersOf(provider, headers),
    redirect: "error",
    signal: AbortSignal.timeout(timeoutMs),
  });
  const answer = await readBody(response);
  if (response.ok) return answer;
  throw refusedOrFailed(response.status, words(provider, response.status, answer), answer);
}

/* Paid requests */

const notReached = (provider: string, cause: unknown): Error =>
  new Error(`${provider}: could not reach the service; nothing was sent.`, { cause });

/** A free read on which a paid request stands. */
export async function getBeforeSending(
  url: string,
  headers: RequestHeaders,
  provider: string,
): Promise<Fields> {
  try {
    return await getJson(url, headers, provider);
  } catch (cause) {
    throw isUnanswered(cause) ? notReached(provider, cause) : cause;
  }
}

interface PaidPost {
  headers: Headers;
  body: string | FormData;
  timeoutMs: number;
  /** What follows "the answer was lost after sending". */
  lost: string;
}

/** A slow line, on which the pictures that go along take minutes to leave. */
const LEAVING_BYTES_PER_MS = 50;

const leavingMs = (body: PaidPost["body"]): number =>
  typeof body === "string" ? Math.ceil(body.length / LEAVING_BYTES_PER_MS) : 0;

async function answerTo(
  url: string,
  { headers, body, timeoutMs, lost }: PaidPost,
  provider: string,
): Promise<Response> {
  try {
    const signal = patience(timeoutMs + leavingMs(body));
    return await postForMedia(url, { headers, body, signal });
  } catch (cause) {
    throw failedBeforeSend(cause)
      ? notReached(provider, cause)
      : new Uncertain(`${provider}: the answer was lost after sending${lost}`, undefined, {
          cause,
        });
  }
}

async function readAnswer(response: Response, cutOff: string): Promise<Fields> {
  try {
    return await readBody(response);
  } catch (cause) {
    throw new Uncertain(cutOff, undefined, { cause });
  }
}

/** `processed` follows the words of a server error, after which the request may have been done all the same. */
function paidFailure(
  provider: string,
  response: Response,
  answer: Fields,
  processed: string,
  isUnbilled = false,
): Error {
  const { status } = response;
  const message = errorText(provider, status, answer);
  if (isUnbilled || (status >= 400 && status < 500)) {
    const busy = busyIn(response, answer, message);
    if (busy) return busy;
    const reason = refusalReason(answer);
    // Another time helps only once the creator has mended that.
    return reason
      ? new Refusal(message, status, { reason })
      : refusedOrFailed(status, message, answer);
  }
  const open = `${message} — the request may have been processed${processed}`;
  return new Uncertain(open, undefined, { said: saidIn(answer) });
}

/** `isUnbilled`: what tells of a server error that nothing was charged. */
export async function postPaid(
  url: string,
  headers: RequestHeaders,
  payload: unknown,
  provider: string,
  timeoutMs: number,
  isUnbilled: (answer: Fields) => boolean = () => false,
): Promise<Fields> {
  const mayBeBilled = `. The request may have been billed; check your ${provider} account before trying again.`;
  const sent = headersOf(provider, headers);
  sent.set("Content-Type", "application/json");
  const request = { headers: sent, body: JSON.stringify(payload), timeoutMs, lost: mayBeBilled };
  const response = await answerTo(url, request, provider);
  const answer = await readAnswer(response, `${provider}: the answer was cut off${mayBeBilled}`);
  if (response.ok) return answer;
  const processed = "; check the account before retrying.";
  throw paidFailure(provider, response, answer, processed, isUnbilled(answer));
}

/** The type of a form's body is the client's to set. */
export async function paidMedia<T>(
  url: string,
  headers: RequestHeaders,
  body: string | FormData,
  provider: string,
  read: (answer: Response) => Promise<T>,
): Promise<T> {
  const lost = "; check the account before trying again.";
  const request = { headers: headersOf(provider, headers), body, timeoutMs: MEDIA_MS, lost };
  const response = await answerTo(url, request, provider);
  if (!response.ok) {
    const answer = await readAnswer(response, `${provider}: the answer was cut off.`);
    throw paidFailure(provider, response, answer, ".");
  }
  try {
    return await read(response);
  } catch (cause) {
    if (cause instanceof Uncertain) throw cause;
    throw new Uncertain(`${provider}: the media answer was cut off.`, undefined, { cause });
  }
}

/** The service answered in words where a recording was to come. */
export const noRecording = (provider: string, answer: Fields): Uncertain =>
  new Uncertain(
    `${provider} accepted the request but returned no recording.`,
    costOf(answer.usage),
    { said: saidIn(answer) },
  );

/** A reader for `paidMedia`. What came is told by its bytes: services name wrong types. */
export const audioBytes =
  (provider: string) =>
  async (answer: Response): Promise<Made> => {
    const data = await readBytes(answer);
    if (data.length === 0) throw new Uncertain("The provider returned empty audio.");
    if (/^\s*\{/.test(Buffer.from(data.subarray(0, 100)).toString("latin1"))) {
      const told = answerIn(data);
      // Any other words may lead to the recording, and are kept.
      if (saidIn(told) !== undefined) throw noRecording(provider, told);
    }
    return { data };
  };
