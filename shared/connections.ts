import type { ProviderSpec } from "./catalog/providers.ts";

/** What the desk and the window know of each provider's connection. */

/** Why a model of the Mac's own can't run. */
export const APPLE_REASONS = [
  "deviceNotEligible",
  "appleIntelligenceNotEnabled",
  "modelNotReady",
  "systemNotReady",
  "unsupportedOS",
  /** This build has no helper. */
  "noHelper",
  /** The helper failed, or answered something unreadable. */
  "helperFailed",
] as const;
export type AppleReason = (typeof APPLE_REASONS)[number];

export interface AppleQuota {
  limitReached: boolean;
  approaching: boolean;
  resetAt?: string;
}

/** Which half of an account could not be read. */
export type MissingHalf = "balance" | "key";

export interface Spendable {
  key: "spendable";
  usd: number;
  /** What ends the spending first: the key's own limit, or the account's credit. */
  bound: "key-limit" | "balance";
  complete: boolean;
  /** Only when not complete. */
  missing?: MissingHalf;
}

export type AccountFact =
  | Spendable
  | { key: "balance" | "keyLimit" | "keySpent"; usd: number }
  | { key: "keyUncapped" | "keyUnknown" }
  | { key: "models" | "region" | "plan"; text: string }
  | { key: "charactersLeft" | "localModels" | "context"; count: number }
  | { key: "privateCloud"; ready: true; context: number; quota?: AppleQuota }
  | { key: "privateCloud"; ready: false; reason: AppleReason };

/** By the sign-in in the browser, or by the creator's own hand. */
export type KeyOrigin = "oauth" | "pasted";

/** How a sign-in in the browser ends without a key. */
export type SignInEnd =
  | "cancelled"
  | "timeout"
  /** The browser only came back from other attempts. */
  | "state_mismatch"
  | "no_code"
  | "exchange_refused"
  /** No answer came: a key may have been made. */
  | "exchange_uncertain";

export interface ProviderInfo
  extends Pick<ProviderSpec, "id" | "name" | "capabilities" | "access"> {
  /** A key is stored and can be read. Whether the service takes it is the last test's finding. */
  connected: boolean;
  /** The end of the key, by which the creator recognises it. */
  hint?: string;
  origin?: KeyOrigin;
  /** Of the last successful test. */
  account?: AccountFact[];
  /** When the last test started. */
  checkedAt?: string;
  error?: string;
  /** The service refused the key itself, or no request can carry it. */
  refused?: true;
  /** The service takes the key, and the account has nothing left. */
  noCredit?: true;
  /** The model keys that this Mac or the creator's server can run. */
  models?: string[];
  /** Of those, the ones that run on another machine, with its host. */
  elsewhere?: Record<string, string>;
  /** Why the Mac's own model can't run. */
  unavailable?: AppleReason;
}
