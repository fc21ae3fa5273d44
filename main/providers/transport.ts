import { setDefaultAutoSelectFamilyAttemptTimeout } from "node:net";
import { TransformStream } from "node:stream/web";
import { Agent, fetch, type RequestInit, Response } from "undici";
import { isRecord } from "../../shared/values.ts";

/** How requests leave the desk, and what the failures of those that may cost money prove. */

// Of a host with several addresses each has a quarter of a second to answer otherwise: on a slow route none does.
setDefaultAutoSelectFamilyAttemptTimeout(2_500);

type Request = RequestInit & { signal: AbortSignal };

/**
 * The client forgets the signal once an answer has begun, as soon as memory is tidied up: the rest of it would
 * have no time-out, and nobody could stop it. So it is read through a stream that holds on to the signal.
 */
export async function exchange(url: string | URL, request: Request): Promise<Response> {
  const { body, status, headers } = await fetch(url, request);
  const held = body?.pipeThrough(new TransformStream(), { signal: request.signal });
  return new Response(held, { status, headers });
}

/* Requests that may cost money */

/**
 * A kept connection that the service has closed meanwhile fails while sending, which reads as "may have
 * been billed": each of these requests gets a connection of its own.
 */
const OWN_CONNECTION = { pipelining: 0 };

// The client gives up after 300 s by itself, and a picture may take 600: each paid request has its own time-out.
const paid = new Agent({ ...OWN_CONNECTION, headersTimeout: 0, bodyTimeout: 0 });

export type { Response };

type Post = Pick<Request, "headers" | "body" | "signal">;

const post = (url: string, request: Post, dispatcher: Agent): Promise<Response> =>
  exchange(url, { ...request, method: "POST", redirect: "error", dispatcher });

export const postForMedia = (url: string, request: Post): Promise<Response> =>
  post(url, request, paid);

const TEXT_SILENCE_MS = 300_000;

/** For a text that streams: gives up after that long without an answer, or of silence within it. */
export const postForText = (
  url: string,
  request: Post,
  silenceMs = TEXT_SILENCE_MS,
): Promise<Response> => {
  const limits = { headersTimeout: silenceMs, bodyTimeout: silenceMs };
  return post(url, request, new Agent({ ...OWN_CONNECTION, ...limits }));
};

/* Failures */

const BEFORE_SEND = new Set([
  "ENOTFOUND",
  "EAI_AGAIN",
  "ECONNREFUSED",
  "ENETUNREACH",
  "EHOSTUNREACH",
  "EADDRNOTAVAIL",
  "UND_ERR_CONNECT_TIMEOUT",
  "ERR_TLS_CERT_ALTNAME_INVALID",
]);

/** What the TLS library says of a server's certificate that it does not accept. */
const CERTIFICATE =
  /^(CERT|CRL|UNABLE_TO|ERROR_IN_C(ERT|RL)|DEPTH_ZERO_SELF_SIGNED|SELF_SIGNED|INVALID_(CA|PURPOSE)$|PATH_LENGTH|HOSTNAME_MISMATCH)/;

const CAUSES = 8;

/** Whether a failure without any answer proves that the request never left. */
export function failedBeforeSend(failure: unknown, depth = CAUSES): boolean {
  if (!isRecord(failure)) return false;
  const { code, syscall, errors, cause } = failure;
  // One attempt for each address of the host: nothing left when none of them connected.
  if (Array.isArray(errors)) {
    return errors.length > 0 && errors.every((attempt) => failedBeforeSend(attempt, 0));
  }
  return (
    syscall === "connect" ||
    (typeof code === "string" && (BEFORE_SEND.has(code) || CERTIFICATE.test(code))) ||
    (depth > 0 && failedBeforeSend(cause, depth - 1))
  );
}
