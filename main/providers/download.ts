import { sleep } from "../sleep.ts";
import { reasonOf } from "../store/recordFiles.ts";
import { isLoopback, parseAddress } from "./addresses.ts";
import { readBytes } from "./body.ts";
import { Refusal } from "./failures.ts";
import { exchange, type Response } from "./transport.ts";

/** Fetching a finished output. The key goes nowhere but to the origin it was given for. */

const TRY_MS = 600_000;
const WAITS_MS = [0, 2_000, 5_000, 10_000];
const REDIRECTS = [301, 302, 303, 307, 308];
const HOPS_MAX = 20;
const UNCOMPRESSED = { "Accept-Encoding": "identity" };

/** An answer that another try can't better. */
class Final extends Error {
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

const GONE: readonly number[] = [403, 404, 410];

/** Whether a download failed because the address is not served, or no longer. */
export const isNotServed = (failure: unknown): boolean =>
  failure instanceof Error && failure.cause instanceof Final && GONE.includes(failure.cause.status);

/** `from`: where a redirect came from, which may name only the path. */
function safeAddress(address: string, plain: string | undefined, from?: URL): URL {
  const url = parseAddress(address, from);
  if (!url) throw new Refusal("The provider returned an invalid media address.");
  const { protocol, origin, hostname, username, password } = url;
  const allowed =
    protocol === "https:" || (protocol === "http:" && origin === plain && isLoopback(hostname));
  if (!allowed || username !== "" || password !== "") {
    throw new Refusal("The provider returned an unsafe media address.");
  }
  return url;
}

/** Redirects are followed by hand: the client would follow one to plain http, and take the key along. */
async function fetchOutput(
  start: URL,
  headers: Readonly<Record<string, string>>,
  signal: AbortSignal,
  plain: string | undefined,
): Promise<Uint8Array> {
  let url = start;
  // Clips don't shrink: only what is no output comes compressed, to gigabytes from a few megabytes.
  let sent: Readonly<Record<string, string>> = { ...headers, ...UNCOMPRESSED };
  for (let hops = 0; hops < HOPS_MAX; hops++) {
    const response = await exchange(url, { headers: sent, redirect: "manual", signal });
    const next = REDIRECTS.includes(response.status) ? response.headers.get("location") : null;
    if (next === null) return readOutput(response);
    await response.body?.cancel();
    const target = safeAddress(next, plain, url);
    if (target.origin !== url.origin) sent = UNCOMPRESSED;
    url = target;
  }
  throw new Error("too many redirects");
}

async function readOutput(response: Response): Promise<Uint8Array> {
  const { ok, status } = response;
  if (!ok) {
    await response.body?.cancel();
    const message = `download ${status}`;
    const isFinal = status >= 400 && status < 500 && status !== 429;
    throw isFinal ? new Final(message, status) : new Error(message);
  }
  const bytes = await readBytes(response);
  if (bytes.length === 0) throw new Error("empty download");
  return bytes;
}

/** `plain`: the one origin that may answer over plain http, as `plainOrigin` tells it. `timeoutMs` is for each try. */
export async function download(
  address: string,
  headers: Readonly<Record<string, string>> = {},
  timeoutMs = TRY_MS,
  plain?: string,
  wait = sleep,
): Promise<Uint8Array> {
  const url = safeAddress(address, plain);
  let last: unknown;
  for (const ms of WAITS_MS) {
    await wait(ms);
    try {
      return await fetchOutput(url, headers, AbortSignal.timeout(timeoutMs), plain);
    } catch (failure) {
      if (failure instanceof Refusal) throw failure;
      last = failure;
      if (failure instanceof Final) break;
    }
  }
  throw new Error(`The output could not be downloaded (${reasonOf(last)}).`, { cause: last });
}
