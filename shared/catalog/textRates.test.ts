/*
 * Follows a text model's price from a raw pricing object to the rates that a run is charged at.
 * The first tables feed textRates with what reads and what must give null. The later tests cover
 * merging several providers, cleaning an entry's own prices, and finding the price for a key,
 * directly or through its OpenRouter twin. One rule runs through them: a price that reads only in
 * part is no price.
 */
import { expect, test } from "vitest";
import { DECLARED_TEXT_MODELS } from "./entries.ts";
import { textModel } from "./fixtures.ts";
import {
  highestRates,
  readableTextModel,
  textPrice,
  textRates,
  twinOf,
  withProviderRates,
  withTwinPrices,
} from "./textRates.ts";

/**
 * The same two prices as texts and as numbers; the tables compare what is read from the first with
 * the second.
 */
const listed = { prompt: "0.000003", completion: "0.000015" };
const rates = { priceIn: 0.000003, priceOut: 0.000015 };

// The last member of a row is what differs from the plain rates. The cheap cache changes nothing,
// because its dearest rate, 0.000003, only equals `priceIn` and is dropped. In the step,
// `priceOut` comes from the base, and the request fee of 0.01 is raised for every run, not just
// for long prompts.
test.each([
  ["texts", {}, {}],
  ["reasoning above the answer's rate", { internal_reasoning: 0.00002 }, { priceOut: 0.00002 }],
  ["a dear cache", { input_cache_write: "0.00000375" }, { priceCached: 0.00000375 }],
  ["a cheap cache", { input_cache_read: "0.0000003", input_cache_write_1h: 0.000003 }, {}],
  ["a free request", { request: "0" }, {}],
  ["a request without a price", { request: null }, {}],
  ["a dearer provider", { overrides: [{ prompt: "0.000004" }] }, { priceIn: 0.000004 }],
  [
    "a step",
    { overrides: [{ min_prompt_tokens: 200_000, prompt: "0.000006", request: 0.01 }] },
    {
      priceRequest: 0.01,
      priceTiers: [{ fromTokens: 200_000, priceIn: 0.000006, priceOut: 0.000015 }],
    },
  ],
])("a pricing reads with %s", (_, more, changed) => {
  expect(textRates({ ...listed, ...more })).toEqual({ ...rates, ...changed });
});

// A missing answer price spoils the pricing, although other missing rates count as free. A step's
// start must be a number: "200000" is refused, while rates may be texts.
test.each([
  ["no pricing", undefined],
  ["no answer price", { prompt: 0.1 }],
  ["a price that depends", { prompt: "-1", completion: "-1" }],
  ["an unreadable request", { ...listed, request: "abc" }],
  ["overrides that are no list", { ...listed, overrides: { prompt: 1 } }],
  ["an override that is no object", { ...listed, overrides: [3] }],
  ["an override that does not read", { ...listed, overrides: [{ prompt: "soon" }] }],
  ["a step that starts at a text", { ...listed, overrides: [{ min_prompt_tokens: "200000" }] }],
])("%s is no price", (_, pricing) => {
  expect(textRates(pricing)).toBeNull();
});

test("a model costs what its dearest provider charges, and nothing is known while one does not tell", () => {
  // Each rate is the highest on its own: `priceIn` comes from the first provider, 0.000003, and
  // the rest from the second. The result may match no single provider.
  const step = { fromTokens: 1000, priceIn: 1, priceOut: 1 };
  const other = { priceIn: 0.000001, priceOut: 0.00002, priceRequest: 0.1, priceTiers: [step] };
  expect(highestRates([rates, other])).toEqual({ ...other, priceIn: 0.000003 });
  expect(highestRates([rates, null])).toBeNull();
  expect(highestRates([])).toBeNull();
});

test("an entry's prices are numbers, or all of them are gone", () => {
  // Starts without prices, so an entry whose prices are all taken away equals it again.
  const model = textModel("openrouter:a/b");
  const priced = (prices: Record<string, unknown>) => readableTextModel({ ...model, ...prices });
  expect(priced({ priceIn: "0.1", priceOut: "0.2", priceRequest: "0.3" })).toEqual({
    ...model,
    priceIn: 0.1,
    priceOut: 0.2,
    priceRequest: 0.3,
  });
  const step = { fromTokens: Number.POSITIVE_INFINITY, priceIn: 1, priceOut: 1 };
  // `priceIn` 1 and `priceOut` 2 would read by themselves; one bad member beside or over them
  // removes both. The endless step is filtered out, and the shorter list gives it away.
  for (const spoilt of [{ priceTiers: [step] }, { priceCached: "?" }, { priceOut: -1 }]) {
    expect(priced({ priceIn: 1, priceOut: 2, ...spoilt })).toEqual(model);
  }
  expect(priced({})).toEqual(model);
});

test("a run is priced by what its provider may charge", () => {
  const sonnet = textModel("openrouter:anthropic/claude-sonnet-5.5", rates);
  const models = [
    ...DECLARED_TEXT_MODELS,
    withProviderRates(sonnet, rates),
    textModel("openrouter:a/listed", { ...rates, pricedBy: "list" }),
    textModel("openrouter:a/search", { ...rates, pricedBy: "providers", aliasOf: "perplexity/x" }),
    textModel("openrouter:~perplexity/x", { ...rates, pricedBy: "providers" }),
    textModel("anthropic:own-price", { priceIn: 1, priceOut: 2 }),
  ];
  const free = { priceIn: 0, priceOut: 0 };
  // On OpenRouter only rates marked "providers" count, and names under perplexity/ are refused
  // even then, whether by id or by alias. Elsewhere an entry's own price comes first, then free
  // for a local provider, then the twin's price.
  const cases: [string, unknown][] = [
    ["openrouter:anthropic/claude-sonnet-5.5", rates],
    ["openrouter:a/listed", null],
    ["openrouter:a/search", null],
    ["openrouter:~perplexity/x", null],
    ["openrouter:a/unknown", null],
    ["anthropic:claude-sonnet-5-5", rates],
    ["anthropic:own-price", { priceIn: 1, priceOut: 2 }],
    ["anthropic:claude-opus-5-5", null],
    ["apple:on-device", free],
    ["apple:other", null],
    ["ollama:llama:8b", free],
    ["acme:x", null],
  ];
  // Each key stays beside its price, so a failure shows which model it belongs to.
  expect(cases.map(([key]) => [key, textPrice(models, key)])).toEqual(cases);
  // Not declared: its name tells its twin's.
  expect(textPrice([withProviderRates(sonnet, rates)], "anthropic:claude-sonnet-5-5")).toEqual(
    rates,
  );
});

test("a direct model takes its twin's price", () => {
  // A twin priced by "list" still lends its rates here; withTwinPrices does not look at
  // `pricedBy`.
  const twin = textModel("openrouter:openai/gpt-6.1-sol", { ...rates, pricedBy: "list" });
  const priced = withTwinPrices(DECLARED_TEXT_MODELS, [twin]).map(({ priceIn }) => priceIn);
  // The zeros stay, since 0 is a price and not a missing one. Entries that find no twin among the
  // live models stay undefined.
  expect(priced).toEqual([0, 0, undefined, undefined, rates.priceIn]);
  // Only two numbers at the very end become a version with a dot, so this name is kept as it is.
  expect(twinOf("anthropic", "claude-3-opus")).toBe("anthropic/claude-3-opus");
});
