import { setDefaultAutoSelectFamilyAttemptTimeout } from "node:net";
import { TransformStream } from "node:stream/web";
import type { Dispatcher, RequestInit, Response } from "undici";
import { isRecord } from "../../shared/values.ts";
import { originOf } from "./addresses.ts";

/** How requests leave the desk, and what the failures of those that may cost money prove. */

// Of a host with several addresses each has a quarter of a second to answer otherwise: on a slow route none does.
setDefaultAutoSelectFamilyAttemptTimeout(2_500);

/** A third of main's code, which the first frame does without. */
export const httpClient = () => import("undici");

type Request = RequestInit & { signal: AbortSignal };

type Allows = (url: string, method: string) => boolean;
let allows: Allows = () => true;

/** Development only: what the guard answers false to fails as if nobody were there. */
export function guardRequests(guard: Allows): void {
  allows = guard;
}

/**
 * The client forgets the signal once an answer has begun, as soon as memory is tidied up: the rest of it would
 * have no time-out, and nobody could stop it. So it is read through a stream that holds on to the signal.
 */
export async function exchange(url: string | URL, request: Request): Promise<Response> {
  if (!allows(String(url), request.method ?? "GET")) {
    const refused = `connect ECONNREFUSED ${originOf(String(url))}`;
    throw Object.assign(new Error(refused), { code: "ECONNREFUSED", syscall: "connect" });
  }
  const { fetch, Response } = await httpClient();
  const { body, status, headers } = await fetch(url, request);
  const held = body?.pipeThrough(new TransformStream(), { signal: request.signal });
  return new Response(held, { status, headers });
}

/* Requests that may cost money */

const WRONG_SERVER = 421;

/** The client would send a request anew that came to the wrong server, where nothing was done with it. */
const sentOnce: Dispatcher.DispatcherComposeInterceptor = (dispatch) => (options, handler) => {
  const { onHeaders } = handler;
  handler.onHeaders = (status, ...more) => {
    if (status === WRONG_SERVER) {
      throw Object.assign(new Error("the wrong server answered"), { code: "WRONG_SERVER" });
    }
    return onHeaders?.call(handler, status, ...more) ?? true;
  };
  return dispatch(options, handler);
};

/**
 * A kept connection that the service has closed meanwhile fails while sending, which reads as "may have
 * been billed": each of these requests gets a connection of its own. It is given up after so much silence, before the
 * answer or within it; 0 waits for ever.
 */
async function ownConnections(silenceMs: number): Promise<Dispatcher> {
  const { Agent } = await httpClient();
  const silence = { headersTimeout: silenceMs, bodyTimeout: silenceMs };
  return new Agent({ pipelining: 0, ...silence }).compose(sentOnce);
}

export type { Response };

type Post = Pick<Request, "headers" | "body" | "signal">;

async function post(url: string, request: Post, silenceMs: number): Promise<Response> {
  const dispatcher = await ownConnections(silenceMs);
  return exchange(url, { ...request, method: "POST", redirect: "error", dispatcher });
}

const LATE_MS = 1_000;
const WOKEN_MS = 60_000;

/**
 * The time-out of a request that costs money. When the computer wakes, all the time that it slept has passed at once,
 * before anything is read: the answer is waited for a little longer then, since it may be there.
 */
export function patience(ms: number): AbortSignal {
  const waiting = new AbortController();
  const due = performance.now() + ms;
  const end = ({ reason }: AbortSignal) => waiting.abort(reason);
  const over = AbortSignal.timeout(ms);
  over.addEventListener("abort", () => {
    if (performance.now() - due < LATE_MS) return end(over);
    const woken = AbortSignal.timeout(WOKEN_MS);
    woken.addEventListener("abort", () => end(woken));
  });
  return waiting.signal;
}

// A picture may take 600 s: each paid request has its own time-out.
export const postForMedia = (url: string, request: Post): Promise<Response> =>
  post(url, request, 0);

const TEXT_SILENCE_MS = 300_000;

export const postForText = (
  url: string,
  request: Post,
  silenceMs = TEXT_SILENCE_MS,
): Promise<Response> => post(url, request, silenceMs);

/* Failures */

/** Whether a failure is the client's own, in words that are not for the creator: no answer came, or half of one. */
export const isUnanswered = (failure: unknown): boolean =>
  failure instanceof TypeError || failure instanceof DOMException;

const BEFORE_SEND = new Set([
  "ENOTFOUND",
  "EAI_AGAIN",
  "ECONNREFUSED",
  "ENETUNREACH",
  "EHOSTUNREACH",
  "EADDRNOTAVAIL",
  "UND_ERR_CONNECT_TIMEOUT",
  "ERR_TLS_CERT_ALTNAME_INVALID",
  "WRONG_SERVER",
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
