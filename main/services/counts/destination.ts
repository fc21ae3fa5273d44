/*
 * Decides from the settings where a message may go, and posts it there once, without trying again.
 * Failures of the exchange come back as an outcome and are not thrown, so a caller has three
 * results to tell apart.
 */
import type { StatsView } from "../../../shared/counts.ts";
import { parseAddress } from "../../providers/addresses.ts";
import { readShort } from "../../providers/body.ts";
import { exchange } from "../../providers/transport.ts";

/** Where a month's message goes. */

export interface Destination {
  url: string;
  /** The project key there. */
  key: string;
  to: NonNullable<StatsView["to"]>;
}

const POSTHOG_EU = "eu.i.posthog.com";
const SINK_KEY = "phc_stand-in";
const TIMEOUT_MS = 10_000;

/** Null: nobody is asked for consent, and nothing is ever built. */
export function destinationOf(
  { host, key }: { host: string; key: string },
  { statsSink, mockProviders }: { statsSink?: string; mockProviders?: string },
): Destination | null {
  const given = key.trim();
  // A sink wins over the checks below, so it works beside mock providers and without a project
  // key.
  if (statsSink !== undefined) {
    return { url: `${statsSink}/batch/`, key: given || SINK_KEY, to: "local" };
  }
  const address = parseAddress(host);
  if (mockProviders !== undefined || given === "") return null;
  // The origin drops any path or closing slash of the given host, so the address doesn't end up
  // with a double slash before batch.
  return address?.protocol === "https:" && address.hostname === POSTHOG_EU
    ? { url: `${address.origin}/batch/`, key: given, to: "posthog-eu" }
    : null;
}

export type Sent = "accepted" | "refused" | "unanswered";

const TRY_LATER: readonly number[] = [408, 429];

/** Sends the message as it stands. An answer that breaks off or is far too long confirms nothing. */
export async function sendMessage(
  url: string,
  body: string,
  ending = new AbortController(),
  timeoutMs = TIMEOUT_MS,
): Promise<Sent> {
  // Runs until the finally block, so the limit covers reading the answer as well as waiting for
  // it. It aborts the caller's own controller if one was passed.
  const timer = setTimeout(() => ending.abort(), timeoutMs);
  try {
    const response = await exchange(url, {
      method: "POST",
      headers: { "content-type": "application/json" },
      body,
      redirect: "error",
      signal: ending.signal,
    });
    const answer = await readShort(response);
    const { ok, status } = response;
    // Must stand before the check of ok, which would take these statuses for refusals.
    if (status >= 500 || TRY_LATER.includes(status)) return "unanswered";
    if (!ok) return "refused";
    return answer === undefined ? "unanswered" : "accepted";
  } catch {
    return "unanswered";
  } finally {
    clearTimeout(timer);
  }
}
