/*
 * Answers the bridge's account calls from memory. Each desk holds its own record of connected
 * accounts, which `setKey`, `removeKey` and `authorize()` change and from which `providers` builds
 * the list anew. A sign-in leaves its resolver in `end`, so `signInOpenRouter` has to run before
 * `authorize()` or `cancelSignIn` can settle it.
 */
import { PROVIDERS, providerSpec } from "../../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../../shared/connections.ts";
import type { ProviderId } from "../../../shared/records.ts";
import type { Answers } from "../../app/bridge.fixture.ts";

export type Connected = Partial<Record<ProviderId, Partial<ProviderInfo>>>;

function accountOf(id: ProviderId, found?: Partial<ProviderInfo>): ProviderInfo {
  const { name, capabilities, access } = providerSpec(id);
  // The entry is spread last, so its members win over the catalog's. Even an empty entry makes an
  // account connected; only a missing one leaves it unconnected.
  return { id, name, capabilities, access, connected: found !== undefined, ...found };
}

/** The desk's list of accounts, of which some are connected. */
export const accounts = (connected: Connected = {}): ProviderInfo[] =>
  PROVIDERS.map(({ id }) => accountOf(id, connected[id]));

const READ = "2026-12-14T21:20:00.000Z";

export const holding = (usd: number, complete = true): Partial<ProviderInfo> => ({
  checkedAt: READ,
  account: [{ key: "spendable", usd, bound: "balance", complete }],
});

/** What the test of a key finds, by the key. Any other is taken. */
const FOUND = new Map<string, Partial<ProviderInfo>>([
  ["wrong", { error: "OpenRouter did not accept this key.", refused: true }],
  ["untold", { error: "OpenRouter 401: user_17 is unknown", refused: true }],
  ["far", { error: "fetch failed" }],
]);

/** A desk that keeps keys. A sign-in waits until it is cancelled, or until the page says `authorize()`. */
export function accountDesk(connected: Connected = {}): Partial<Answers> {
  // A copy, so that adding or deleting accounts here leaves the caller's object as it was.
  const kept = { ...connected };
  const list = () => accounts(kept);
  const keep = (id: ProviderId, info: Partial<ProviderInfo>) => {
    // `info` goes over the balance: the key "wrong" is kept with 18.42 to spend and the hint
    // "rong", but also with its error and `refused`.
    kept[id] = { ...holding(18.42), ...info };
    return accountOf(id, kept[id]);
  };
  let end: (answer: Awaited<ReturnType<Answers["signInOpenRouter"]>>) => void;
  Object.assign(globalThis, {
    authorize(key = "8f2c") {
      keep("openrouter", { hint: "8f2c", origin: "oauth", ...FOUND.get(key) });
      end({ ok: true });
    },
  });
  return {
    providers: list,
    setKey: (id, key) => keep(id, { hint: key.slice(-4), origin: "pasted", ...FOUND.get(key) }),
    removeKey(id) {
      delete kept[id];
      return list();
    },
    signInOpenRouter: () =>
      new Promise((resolve) => {
        end = resolve;
      }),
    cancelSignIn: () => end({ ok: false, error: "cancelled" }),
  };
}
