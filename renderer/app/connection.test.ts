import { expect, test } from "vitest";
import { providerSpec } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { connectionProblemWords, heldTakeReason, providerConnected } from "./connection.ts";

function account(id: ProviderId, members: Partial<ProviderInfo> = {}): ProviderInfo {
  const { name, capabilities, access } = providerSpec(id);
  return { id, name, capabilities, access, connected: true, ...members };
}

/** As main words them: what the service said, and whether that was about the key. */
test.each<[error: string, refused: true | undefined, words: string | RegExp]>([
  ["OpenRouter did not accept this key.", true, /^OpenRouter does not take this key: check it/],
  ["OpenRouter 401: User_7 not found", true, /^OpenRouter refused this key \(HTTP 401\)/],
  ["upstream_403", undefined, /^OpenRouter refused this key \(HTTP 403\)/],
  ["OpenRouter 429", undefined, /^OpenRouter answered HTTP 429: try again/],
  ["The operation was aborted due to timeout", undefined, /did not answer in time/],
  ["fetch failed", undefined, /^Mivo could not reach OpenRouter/],
  ["terminated", undefined, /^Mivo could not reach OpenRouter/],
  ["Error 14290", undefined, "OpenRouter could not be read. Its own words: Error 14290"],
])("a test that ends in “%s”", (error, refused, words) => {
  const info = account("openrouter", { error, ...(refused && { refused }) });
  const told = connectionProblemWords(info);
  expect(told).toEqual(typeof words === "string" ? words : expect.stringMatching(words));
  expect(providerConnected(info)).toBe(!/this key/.test(told));
  // Only what is the service's own is kept from a recording.
  const hidden = connectionProblemWords(info, true);
  if (told.includes(error)) expect(hidden).toMatch(/words are hidden/);
  else expect(hidden).toBe(told);
});

test("an account without a key is not connected", () => {
  expect(providerConnected(account("runware", { connected: false }))).toBe(false);
  expect(providerConnected(undefined)).toBe(false);
});

test("a take is held back while its account has no key, or is in preview", () => {
  const runware = account("runware", { connected: false });
  const of = (key: string, previews: boolean, ...providers: ProviderInfo[]) =>
    heldTakeReason(key, providers, previews)?.code;
  expect(of("runware:seedance", false, runware)).toBe("preview");
  expect(of("runware:seedance", true, runware)).toBe("connect");
  expect(of("runware:seedance", true, account("runware"))).toBeUndefined();
  expect(of("apple:on-device", false, account("apple", { connected: false }))).toBeUndefined();
  expect(of("a model without a provider", false)).toBeUndefined();
  expect(heldTakeReason("runware:seedance", [], false)).toEqual({
    code: "preview",
    provider: "runware",
    account: "Runware",
  });
});
