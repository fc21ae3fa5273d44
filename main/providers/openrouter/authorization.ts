import { createHash, randomBytes, timingSafeEqual } from "node:crypto";
import { parseAddress } from "../addresses.ts";
import { fieldsOf, text } from "../fields.ts";
import { HOSTED } from "../hosts.ts";
import { exchange } from "../transport.ts";

/**
 * What is said with OpenRouter when a creator signs in: OAuth with PKCE (RFC 7636). The browser brings back a code,
 * which is worth a key only to whoever holds the verifier that never left the desk.
 */

export const AUTH_URL = new URL("/auth", HOSTED.openrouter).href;

const METHOD = "S256";

const randomText = (bytes: number): string => randomBytes(bytes).toString("base64url");

export interface Pkce {
  verifier: string;
  challenge: string;
}

export function pkce(): Pkce {
  const verifier = randomText(32);
  return { verifier, challenge: createHash("sha256").update(verifier).digest("base64url") };
}

/* The way there */

/** Tells the callbacks of one attempt from everybody else's. */
export const newState = (): string => randomText(16);

export const callbackUrlFor = (origin: string, state: string): string =>
  `${origin}/callback?${new URLSearchParams({ state })}`;

export function authorizeUrl(callbackUrl: string, challenge: string, label: string): string {
  const query = new URLSearchParams({
    callback_url: callbackUrl,
    code_challenge: challenge,
    code_challenge_method: METHOD,
    key_label: label,
  });
  return `${AUTH_URL}?${query}`;
}

/* The way back */

export type Callback =
  { ok: true; code: string } | { ok: false; code: "off_topic" | "state_mismatch" | "no_code" };

function sameState(a: string, b: string): boolean {
  const [one, other] = [Buffer.from(a), Buffer.from(b)];
  return one.length === other.length && timingSafeEqual(one, other);
}

const LOOPBACK = new URL("http://127.0.0.1");

/** `target` is what the request names: anybody on this Mac can have sent it. */
export function readCallback(target: string, expectedState: string): Callback {
  const address = parseAddress(target, LOOPBACK);
  if (address?.pathname !== "/callback") return { ok: false, code: "off_topic" };
  const { searchParams: query } = address;
  if (!sameState(query.get("state") ?? "", expectedState)) {
    return { ok: false, code: "state_mismatch" };
  }
  const code = query.get("code");
  return code ? { ok: true, code } : { ok: false, code: "no_code" };
}

/* The code for a key */

export interface ExchangeBody {
  code: string;
  code_verifier: string;
  code_challenge_method: string;
}

export const exchangeBody = (code: string, verifier: string): ExchangeBody => ({
  code,
  code_verifier: verifier,
  code_challenge_method: METHOD,
});

export type Exchange = (body: ExchangeBody, signal: AbortSignal) => Promise<string | null>;

/**
 * Null when the service says no; fails when no answer came. A redirect is a no, never followed: the code and its
 * verifier are for this one host.
 */
export const exchangeCode =
  (api: string): Exchange =>
  async (body, signal) => {
    const response = await exchange(`${api}/auth/keys`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify(body),
      redirect: "manual",
      signal,
    });
    return response.ok ? (text(fieldsOf(await response.json()).key) ?? null) : null;
  };
