import { expect, test } from "vitest";
import { DEFAULT_TEXT_MODEL } from "../../shared/catalog/entries.ts";
import { textModel } from "../../shared/catalog/fixtures.ts";
import { providerSpec } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { localModels, reachOf, resolveWriter, type WriterAsk, writerRoute } from "./routing.ts";

const connected = (id: ProviderId, more: Partial<ProviderInfo> = {}): ProviderInfo => {
  const { name, capabilities, access } = providerSpec(id);
  return { id, name, capabilities, access, connected: true, ...more };
};

const apple = connected("apple", {
  account: [
    { key: "context", count: 8192 },
    { key: "privateCloud", ready: true, context: 32_768 },
  ],
  models: ["apple:on-device", "apple:private-cloud"],
});
// Its requests are used up: available, and yet not to be run.
const usedUp = { ...apple, models: ["apple:on-device"] };
const ollama = connected("ollama", {
  models: ["ollama:big:120b-cloud", "ollama:llama3.2:3b"],
  elsewhere: { "ollama:big:120b-cloud": "ollama.com" },
});

const SONNET = "openrouter:anthropic/claude-sonnet-5.5";
const text = [
  textModel(SONNET, { context: 200_000 }),
  textModel("openrouter:small/one", { context: 2000 }),
];

const resolve = (chosen: string, providers: ProviderInfo[], need?: number) => {
  const ask: WriterAsk = {
    chosen,
    text: [...text, ...localModels(providers)],
    reach: reachOf(providers),
    ...(need !== undefined && { room: { prompt: need - 1000, answer: 1000 } }),
  };
  const { key, ...rest } = resolveWriter(ask);
  return "blocked" in rest ? rest.blocked : key;
};

test.each<[string, string, ProviderInfo[], number | undefined, unknown]>([
  ["the chosen model", SONNET, [apple, connected("openrouter")], 50_000, SONNET],
  [
    "its twin on a key of the creator's own",
    "openrouter:openai/gpt-6.1-sol",
    [connected("anthropic"), connected("openai")],
    50_000,
    "openai:gpt-6.1-sol",
  ],
  [
    "the house writer on an Anthropic key",
    "openrouter:google/gemini-3.8-flash",
    [connected("anthropic"), apple],
    50_000,
    "anthropic:claude-sonnet-5-5",
  ],
  ["the Mac's own model, as far as it holds the task", SONNET, [apple], 8192, "apple:on-device"],
  ["Apple's cloud beyond that", SONNET, [apple], 8193, "apple:private-cloud"],
  [
    "the closest, when Apple's cloud is used up",
    SONNET,
    [usedUp],
    8193,
    { code: "window", model: "apple:on-device", window: 8192, need: 8193 },
  ],
  [
    "any model, when no task is asked about",
    "openrouter:small/one",
    [connected("openrouter")],
    undefined,
    "openrouter:small/one",
  ],
  [
    "the default writer for one too small",
    "openrouter:small/one",
    [connected("openrouter")],
    3000,
    DEFAULT_TEXT_MODEL,
  ],
  ["a local model for a small task", SONNET, [ollama], 4096, "ollama:llama3.2:3b"],
  [
    "no local model for more than its unread window is trusted with",
    SONNET,
    [ollama],
    4097,
    { code: "window", model: "ollama:llama3.2:3b", need: 4097 },
  ],
  [
    "a local model that was chosen, at any size",
    "ollama:llama3.2:3b",
    [ollama, apple],
    90_000,
    "ollama:llama3.2:3b",
  ],
  [
    "a model on another machine that was chosen",
    "ollama:big:120b-cloud",
    [ollama],
    90_000,
    "ollama:big:120b-cloud",
  ],
  [
    "the OpenRouter twin of a model whose key is gone",
    "openai:gpt-6.1-sol",
    [connected("openrouter")],
    50_000,
    "openrouter:openai/gpt-6.1-sol",
  ],
  [
    "nothing, with no provider",
    "anthropic:claude-opus-5-5",
    [connected("byteplus")],
    undefined,
    { code: "connect", provider: "anthropic", model: "anthropic:claude-opus-5-5" },
  ],
  [
    "nothing, for a model that can't write",
    "byteplus:a-picture-model",
    [connected("byteplus")],
    undefined,
    { code: "connect", provider: "openrouter", model: DEFAULT_TEXT_MODEL },
  ],
])("the writer is %s", (_, chosen, providers, need, writer) => {
  expect(resolve(chosen, providers, need)).toEqual(writer);
});

test("an Ollama server counts only while it answers and serves something", () => {
  const away = connected("ollama", { error: "fetch failed" });
  const empty = connected("ollama", { models: [] });
  const refused = connected("openrouter", { error: "OpenRouter did not accept this key." });
  expect(reachOf([refused, away]).connected).toEqual(["openrouter"]);
  expect(reachOf([empty]).connected).toEqual([]);
  expect(localModels([away])).toEqual([]);
  expect(localModels([ollama])).toMatchObject([
    { id: "big:120b-cloud", runsAt: "ollama.com", priceIn: 0 },
    { id: "llama3.2:3b", local: true, priceOut: 0 },
  ]);
});

test.each([
  [SONNET, "openrouter"],
  ["apple:private-cloud", "privateCloud"],
  ["apple:on-device", "mac"],
  ["ollama:llama3.2:3b", "mac"],
  ["openai:gpt-6.1-sol", "key"],
  ["elevenlabs:eleven_v3", null],
  ["constructor:x", null],
])("%s is reached by %s", (key, route) => {
  expect(writerRoute(key)).toBe(route);
});
