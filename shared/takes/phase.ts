import type { Take } from "../records.ts";
import { isOnItsWay } from "./money.ts";

/** Where a take on its way stands, read from its provider's own words. */

export type PhaseCode = "sending" | "queued" | "developing" | "paused";

const WORDS = new Map<string, PhaseCode>([
  ["sending", "sending"],
  ["submitting", "sending"],
  ["queued", "queued"],
  ["queueing", "queued"],
  ["in_queue", "queued"],
  ["pending", "queued"],
  ["waiting", "queued"],
  ["submitted", "queued"],
  ["created", "queued"],
  ["scheduled", "queued"],
  ["starting", "queued"],
  ["running", "developing"],
  ["in_progress", "developing"],
  ["processing", "developing"],
  ["generating", "developing"],
  ["rendering", "developing"],
  ["started", "developing"],
  ["active", "developing"],
]);

/** The phase of a take whose provider is not asked about it for now. */
export const PAUSED = {
  noAdapter: "paused: sent to a provider this Mivo cannot reach",
  elsewhere: "paused: sent from a desk at another address",
  noKey: "paused: reconnect the key to resume",
  keyRefused: "paused: the provider refused the key",
  noCredit: "paused: the account has no credit left or a bill to pay",
  offline: "waiting for the network",
  notWritten: "paused: its record could not be written",
  notDownloaded: "paused: its result could not be downloaded yet",
} as const;

/** How long after its submission a provider's job is polled. */
export const POLLED_MS = 45 * 60_000;

const isPause = (words: string): boolean => /^(?:paused|waiting for the network)\b/i.test(words);

const isForgotten = (take: Take, now: number): boolean =>
  take.status === "running" && now - Date.parse(take.remote?.submittedAt ?? "") > POLLED_MS;

/** `unknown` holds the provider's words when they are none that we know. */
export function takePhase(take: Take, now: number): { code: PhaseCode; unknown?: string } | null {
  if (!isOnItsWay(take)) return null;
  const words = take.phase?.trim() ?? "";
  const known = isPause(words) ? "paused" : WORDS.get(words.toLowerCase().replace(/[ -]+/g, "_"));
  const unsaid = take.status === "submitting" ? "sending" : "developing";
  const told = known ?? (words ? "developing" : unsaid);
  const code = isForgotten(take, now) ? "paused" : told;
  return words && !known ? { code, unknown: words } : { code };
}
