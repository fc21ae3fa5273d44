/*
 * Runs the catalogue readers against a local HTTP server that plays OpenRouter, so that request,
 * filtering and pricing are tested together. A test fills `answers` by path, calls a reader with
 * `api`, and compares the models or the estimates made from them. A path without an answer gets a
 * 404, which tests use on purpose for prices that can't be read. The server and its counters are
 * shared by all tests, so `beforeEach` puts back the answers, the read count, the peak and
 * `together`.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { CLIPS } from "../../../mock/publishedListings.ts";
import { estimateImage, estimateVideo } from "../../../shared/catalog/estimates.ts";
import { ending } from "../endings.fixture.ts";
import { imageCatalog, musicCatalog, speechCatalog, videoCatalog } from "./mediaCatalog.ts";
import { readTextProviders, textCatalog } from "./textCatalog.ts";

/** What the service answers at each address. */
let answers: Record<string, unknown> = {};
/** The addresses that fail the next time. */
const failing = new Set<string>();
/**
 * Counts requests of every kind, so that a test can show that nothing was asked at all.
 */
let reads = 0;
/**
 * Rises with each request and falls as its response closes. The peak beside it is what the test of
 * eight reads at a time looks at.
 */
let atOnce = 0;
let mostAtOnce = 0;
let api = "";

/** Prices are told once that many are asked for. */
let together = 1;
/**
 * Replies held back until the server lets them go together; each entry answers one request.
 */
let asked: (() => void)[] = [];

/**
 * Answers are queued rather than sent at once, so that requests made in parallel really overlap
 * and can be counted.
 */
const server = createServer((request, response) => {
  const url = request.url ?? "";
  // `delete` is true only when the path was in the set, so a path fails once and the next request
  // for it gets its usual answer.
  const answer = failing.delete(url) ? undefined : answers[url];
  reads++;
  mostAtOnce = Math.max(mostAtOnce, ++atOnce);
  // "close" comes after a finished response and after a broken connection alike, so the count
  // falls either way.
  response.on("close", () => atOnce--);
  asked.push(() =>
    response.writeHead(answer === undefined ? 404 : 200).end(JSON.stringify(answer ?? {})),
  );
  // Only price requests are held. The list has to be answered at once, since no price is asked for
  // before it has been read.
  if (url.endsWith("/endpoints") && asked.length < together) return;
  // The queue is taken and emptied before the wait, so requests that arrive within those 5 ms form
  // a group of their own and none is answered twice.
  const told = asked;
  asked = [];
  setTimeout(() => {
    for (const tell of told) tell();
  }, 5);
});

beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the address can be put together only once the
  // server listens.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  api = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
beforeEach(() => {
  answers = {};
  reads = 0;
  mostAtOnce = 0;
  together = 1;
});
afterAll(() => {
  // Connections that a client keeps open could otherwise hold up the closing of the server.
  server.closeAllConnections();
  server.close();
});

const data = (...listings: object[]) => ({ data: listings });
const served = (...endpoints: object[]) => ({ data: { endpoints } });
/**
 * The fields that `identityOf` gives every model. Label and vendor are written out by each test,
 * not computed, so that the naming is checked too.
 */
const openRouter = (id: string, label: string, vendor: string) => ({
  key: `openrouter:${id}`,
  provider: "openrouter",
  id,
  label,
  vendor,
});

// Six entries go in and four come out: "maker/one-vector" is dropped for its id, the last one for
// having none.
test("pictures are listed with what they take and what they cost", async () => {
  answers["/images/models"] = data(
    {
      id: "maker/one",
      name: "Maker: One",
      description: "Draws",
      created: 7,
      supported_parameters: {
        aspect_ratio: { values: ["auto", "4:3"] },
        resolution: { values: ["2K"] },
        input_references: { max: 3 },
      },
    },
    { id: "maker/auto", supported_parameters: { aspect_ratio: { values: ["auto"] } } },
    { id: "maker/tiers" },
    { id: "maker/unread" },
    { id: "maker/one-vector" },
    { name: "no id" },
  );
  // Two providers with different rates: the first becomes the main price, the second goes under
  // `others`. "hd" is a variant that does not begin with "4k", so it sets `perImageHigh`; for
  // input pictures the variant plays no part. An amount sent as text stays text.
  answers["/images/models/maker/one/endpoints"] = served(
    {
      pricing: [
        { billable: "output_image", unit: "image", variant: "hd", cost_usd: 0.08 },
        { billable: "output_image", unit: "image", cost_usd: 0.04 },
        { billable: "input_image", unit: "image", variant: "any", cost_usd: "0.001" },
        { billable: "input_text", unit: "token", cost_usd: 0.000001 },
      ],
    },
    { pricing: [{ billable: "output_image", unit: "token", cost_usd: 0.0001 }] },
  );
  // With a rate for a variant only, `perImage` takes over `perImageHigh`, so both come to 0.08.
  answers["/images/models/maker/auto/endpoints"] = served({
    pricing: [{ billable: "output_image", unit: "image", variant: "hd", cost_usd: 0.08 }],
  });
  const tier = (variant: string, cost_usd: number) => ({
    billable: "output_image",
    unit: "image",
    variant,
    cost_usd,
  });
  // The two rates for references both land in `perInput`, where the dearer one, 0.002, counts.
  answers["/images/models/maker/tiers/endpoints"] = served({
    pricing: [
      { billable: "output_image", unit: "image", cost_usd: 0.04 },
      tier("4k", 0.24),
      tier("2k", 0.13),
      { billable: "input_image", unit: "image", cost_usd: 0.001 },
      { billable: "input_reference", unit: "image", cost_usd: 0.002 },
    ],
  });

  const models = await imageCatalog(api);
  const bare = { kind: "image", resolutions: ["1K"], maxReferences: 0 };
  // "maker/unread" has no endpoints here, so both reads of its price fail, yet the model stays
  // listed with an unknown price. Having no parameters it gets the default ratio 1:1, while the
  // list of "maker/auto" stays empty once "auto" is taken out.
  expect(models).toEqual([
    {
      ...openRouter("maker/one", "One", "Maker"),
      kind: "image",
      description: "Draws",
      createdAt: 7,
      ratios: ["4:3"],
      resolutions: ["2K"],
      maxReferences: 3,
      pricing: {
        kind: "image",
        perImage: 0.04,
        perImageHigh: 0.08,
        perInput: "0.001",
        perTextToken: 0.000001,
        others: [{ perOutputToken: 0.0001 }],
      },
    },
    {
      ...openRouter("maker/auto", "maker/auto", "Maker"),
      ...bare,
      ratios: [],
      leavesOut: ["resolution"],
      pricing: { kind: "image", perImage: 0.08, perImageHigh: 0.08 },
    },
    expect.objectContaining({ id: "maker/tiers" }),
    expect.objectContaining({
      id: "maker/unread",
      ratios: ["1:1"],
      pricing: { kind: "unknown" },
    }),
  ]);
  // Each size at its own tier, and no reference for free.
  const tiers = models[2];
  // One reference adds 0.002 to each: 0.04 + 0.002 at 1K, 0.13 + 0.002 at 2K and 0.24 + 0.002 at
  // 4K.
  expect(tiers && ["1K", "2K", "4K"].map((size) => estimateImage(tiers, size, 1))).toEqual([
    0.042, 0.132, 0.242,
  ]);
});

/**
 * `rate` is spread last, so a case can replace the unit as well as add a price or a variant.
 */
const drawn = (rate: object) => ({ billable: "output_image", unit: "image", ...rate });

test.each<[who: string, rates: object[][], usd: (number | null)[]]>([
  [
    "two at different prices",
    [[drawn({ cost_usd: 0.03 })], [drawn({ cost_usd: 0.05 })]],
    [0.05, 0.05],
  ],
  [
    "one that charges by the size",
    [
      [drawn({ cost_usd: 0.1 })],
      [drawn({ cost_usd: 0.03 }), drawn({ cost_usd: 0.2, variant: "2k" })],
    ],
    [0.1, 0.2],
  ],
  [
    "one that bills by the token",
    [[drawn({ cost_usd: 0.03 })], [drawn({ unit: "token", cost_usd: 0.00003 })]],
    [0.0387, 0.054],
  ],
  ["one whose price does not read", [[drawn({ cost_usd: 0.03 })], []], [null, null]],
  [
    "one with a price for each size alone",
    [
      ["768", "1K", "1.5K", "2K", "4K"].map((variant, i) =>
        drawn({ variant, cost_usd: [0.008, 0.009, 0.011, 0.014, 0.036][i] }),
      ),
    ],
    [0.014, 0.014],
  ],
])("a picture may be drawn by %s, and the dearest counts", async (_who, rates, usd) => {
  answers["/images/models"] = data({ id: "maker/one" });
  // A provider with an empty price list still counts as one, with no rates. That is why the
  // estimate is null there and not the other provider's 0.03.
  answers["/images/models/maker/one/endpoints"] = served(...rates.map((pricing) => ({ pricing })));
  const [model] = await imageCatalog(api);
  expect(model && ["1K", "2K"].map((size) => estimateImage(model, size, 0))).toEqual(usd);
});

// Quality is set only when the id begins with "openai/gpt-image-2.5-" and the model lists "high";
// the second model lacks the value, the third the prefix.
test("a picture is asked in the quality that its price counts on, where its list has it", async () => {
  const listing = (id: string, ...values: string[]) => ({
    id,
    supported_parameters: { quality: { values } },
  });
  answers["/images/models"] = data(
    listing("openai/gpt-image-2.5-sunburst", "auto", "high"),
    listing("openai/gpt-image-2.5-plain", "auto"),
    listing("openai/gpt-image-2", "auto", "high"),
  );
  // All three share one token price, so a difference in the estimate can come only from the
  // quality: 0.06 is 2000 tokens at 0.00003, while 0.21 is 7000, counted where no quality is
  // asked.
  const pricing = [{ billable: "output_image", unit: "token", cost_usd: 0.00003 }];
  for (const id of ["sunburst", "plain"]) {
    answers[`/images/models/openai/gpt-image-2.5-${id}/endpoints`] = served({ pricing });
  }
  answers["/images/models/openai/gpt-image-2/endpoints"] = served({ pricing });
  const models = await imageCatalog(api);
  expect(models.map((model) => [model.quality, estimateImage(model, "1K", 0)])).toEqual([
    ["high", 0.06],
    [undefined, 0.21],
    [undefined, 0.21],
  ]);
});

/** A picture alone costs 0.04 USD. */
test.each([
  ["by the picture", { unit: "image", cost_usd: "0.001" }, 0.042],
  ["by the token", { unit: "token", cost_usd: 0.00001 }, 0.072],
  ["by the megapixel", { unit: "megapixel", cost_usd: 0.01 }, null],
  ["in a way that is new", { cost_usd: 0.01 }, null],
  ["at a price that does not read", { unit: "image", cost_usd: { from: 0.01 } }, null],
  ["for nothing", { unit: "megapixel", cost_usd: 0 }, 0.04],
])("references that are billed %s", async (_how, rate, withTwo) => {
  answers["/images/models"] = data({ id: "maker/one" });
  const drawing = { billable: "output_image", unit: "image", cost_usd: 0.04 };
  // The rate completes the entry, and a case may leave the unit out. Two references at 0.001 add
  // 0.002; by the token they add 0.032, which is 1600 tokens each at 0.00001. A megapixel price
  // makes the estimate null unless it is zero, in which case the rate is ignored.
  const reading = { billable: "input_reference", ...rate };
  answers["/images/models/maker/one/endpoints"] = served({ pricing: [drawing, reading] });
  const [model] = await imageCatalog(api);
  // The count of 0 shows that a reference price which can't be read does no harm as long as no
  // reference is sent.
  expect(model && [0, 2].map((count) => estimateImage(model, "1K", count))).toEqual([
    0.04,
    withTwo,
  ]);
});

// Told apart here are a read that fails, which keeps the old price, and a read that succeeds
// without naming any rate, which replaces it.
test("a picture model whose price is not read today keeps its last one", async () => {
  answers["/images/models"] = data({ id: "maker/unread" }, { id: "maker/unpriced" });
  // One provider without a `pricing` field: the read succeeds, so the result is an image price
  // with no rates in it.
  answers["/images/models/maker/unpriced/endpoints"] = served({});
  const pricing = { kind: "image", perImage: 0.04 } as const;
  // The first read only supplies models of the right shape; their prices are then overwritten with
  // the one that has to survive.
  const known = (await imageCatalog(api)).map((model) => ({ ...model, pricing }));
  const models = await imageCatalog(api, known);
  expect(models.map((model) => model.pricing)).toEqual([pricing, { kind: "image" }]);
});

// Without a usable last price the reader asks a second time, and that answer counts. It must do so
// for a model not seen before and for one known with an unknown price.
test("a picture model that never had a price is not left without one by a single failure", async () => {
  answers["/images/models"] = data({ id: "maker/new" });
  const price = { billable: "output_image", unit: "image", cost_usd: 0.04 };
  answers["/images/models/maker/new/endpoints"] = served({ pricing: [price] });
  const listed = await imageCatalog(api);
  const unread = listed.map((model) => ({ ...model, pricing: { kind: "unknown" } as const }));
  for (const known of [[], unread]) {
    // Set again in each round, because the failure is used up by the first request.
    failing.add("/images/models/maker/new/endpoints");
    const [model] = await imageCatalog(api, known);
    expect(model?.pricing).toEqual({ kind: "image", perImage: 0.04 });
  }
});

test("prices are read eight models at a time, in the list's order", async () => {
  // Price requests now wait until eight are there. Fewer at a time would never be answered and the
  // test would time out; more would push the peak above 8. The number of models has to be a
  // multiple of eight, or the last group would wait for ever.
  together = 8;
  const ids = Array.from({ length: 16 }, (_, i) => `maker/${i}`);
  answers["/images/models"] = data(...ids.map((id) => ({ id })));
  for (const id of ids) answers[`/images/models/${id}/endpoints`] = served({});
  expect((await imageCatalog(api)).map(({ id }) => id)).toEqual(ids);
  expect(mostAtOnce).toBe(8);
});

test("clips are listed with what they take", async () => {
  // Spread first into each listing, so that a case names only what differs. A `pricing_skus` given
  // later replaces this one as a whole.
  const clip = { supported_durations: [4, 8], pricing_skus: { duration_seconds: "0.1" } };
  // Three of these must not be listed: "maker/edit" for its id, "maker/endless" and "maker/free"
  // because no positive duration is left. In "maker/full" the duration -1 and the unknown frame
  // role are taken out, and the model itself stays.
  answers["/videos/models"] = data(
    {
      ...clip,
      supported_durations: [-1, 4, 8],
      id: "maker/full",
      supported_aspect_ratios: ["9:16"],
      supported_resolutions: ["1080p"],
      supported_sizes: ["1080x1920"],
      supported_frame_images: ["first_frame", "middle_frame"],
      allowed_passthrough_parameters: ["seed", "audio"],
      generate_audio: true,
    },
    { ...clip, id: "maker/bare" },
    { ...clip, id: "maker/sounding", pricing_skus: { duration_seconds_with_audio: "0.2" } },
    {
      ...clip,
      id: "maker/silent",
      generate_audio: false,
      pricing_skus: { duration_seconds_with_audio: "0.2" },
    },
    { ...clip, id: "maker/guided", pricing_skus: { reference_images: "0.01" } },
    { ...clip, id: "bytedance/seedance-9" },
    { ...clip, id: "heygen/heygen-video-1", pricing_skus: { duration_seconds: "-1" } },
    {
      ...clip,
      id: "maker/odd",
      pricing_skus: { duration_seconds: "0.1", duration_seconds_1080p: null },
    },
    { ...clip, id: "maker/edit" },
    { ...clip, id: "maker/endless", supported_durations: [] },
    { ...clip, id: "maker/free", supported_durations: [-1] },
  );
  const models = await videoCatalog(api);
  expect(models.slice(0, 2)).toEqual([
    {
      ...openRouter("maker/full", "maker/full", "Maker"),
      kind: "video",
      ratios: ["9:16"],
      resolutions: ["1080p"],
      durations: [4, 8],
      frames: ["first_frame"],
      sizes: ["1080x1920"],
      maxReferences: 0,
      audio: true,
      audioIn: true,
      pricing: { kind: "video-skus", skus: { duration_seconds: "0.1" } },
    },
    {
      ...openRouter("maker/bare", "maker/bare", "Maker"),
      kind: "video",
      ratios: ["16:9"],
      resolutions: ["720p"],
      durations: [4, 8],
      frames: [],
      maxReferences: 0,
      pricing: { kind: "video-skus", skus: { duration_seconds: "0.1" } },
    },
  ]);
  // `audio` is left out of a model without sound, hence the default of false.
  const rest = models
    .slice(2)
    .map(({ id, audio = false, maxReferences, pricing }) => [
      id,
      audio,
      maxReferences,
      pricing.kind,
    ]);
  // An explicit `generate_audio: false` wins over a price for sound; without the field the price
  // decides. References come from a price that names them or from the "bytedance/seedance-"
  // prefix. `videoModelOf` itself writes "video-skus" for every clip, so the unknown price is the
  // work of `readableMediaModel`.
  expect(rest).toEqual([
    ["maker/sounding", true, 0, "video-skus"],
    ["maker/silent", false, 0, "video-skus"],
    ["maker/guided", false, 4, "video-skus"],
    ["bytedance/seedance-9", false, 4, "video-skus"],
    ["heygen/heygen-video-1", true, 0, "unknown"],
    ["maker/odd", false, 0, "video-skus"],
  ]);
  // One of its prices does not read: it must not count as none.
  const odd = models.at(-1);
  // Asked at 720p, although the price that does not read is named for 1080p: one such price is
  // enough to leave this estimate null.
  const ask = { resolution: "720p", ratio: "16:9", durationSec: 4, audio: false, hasFrame: false };
  expect(odd && estimateVideo(odd, ask)).toBeNull();
});

/** Six seconds from a picture come to 0.216 USD, and the picture to 0.04. */
test.each([
  ["768p", 6, 0.256],
  ["1080p", 15, 1.54],
  ["1080p", 16, 1.72],
  ["480p", 30, 1.39],
])("a clip of HeyGen's at %s of %s s has its own rate", async (resolution, durationSec, usd) => {
  // `CLIPS` is shared mock data, so the model is looked up by its id and not by its place.
  answers["/videos/models"] = data(...CLIPS);
  const model = (await videoCatalog(api)).find(({ id }) => id === "heygen/heygen-video-1");
  // `hasFrame` brings in the 0.04 for the picture. What remains is 1.5 for 15 seconds at 1080p, or
  // 0.1 a second, but 1.68 for 16, or 0.105: the rate depends on the length as well as the size.
  const ask = { resolution, durationSec, ratio: "16:9", audio: true, hasFrame: true };
  expect(model && estimateVideo(model, ask)).toBe(usd);
});

test("writers are listed at their list prices, those that search without one", async () => {
  const pricing = { prompt: "0.000001", completion: "0.000002" };
  const kinds = (...output_modalities: string[]) => ({ architecture: { output_modalities } });
  // The last two are dropped: one also puts out images, the other is a ":batch" variant. An entry
  // that says nothing of its modalities is kept.
  answers["/models"] = data(
    { id: "maker/one", name: "Maker: One", pricing, context_length: 1000, ...kinds("text") },
    { id: "~maker/latest", pricing, alias_target: { slug: "maker/one" } },
    { id: "~maker/searching", pricing, alias_target: { slug: "perplexity/one" } },
    { id: "maker/dynamic", pricing: { prompt: "-1", completion: "-1" } },
    { id: "maker/drawing", pricing, ...kinds("text", "image") },
    { id: "maker/one:batch", pricing },
  );
  const rates = { priceIn: 0.000001, priceOut: 0.000002 };
  const pricedBy = "list";
  // An alias keeps its own id and price but names its target. If the target is a Perplexity model
  // the rates are left out, as they are for a price of -1; `pricedBy` is there all the same.
  expect(await textCatalog(api)).toEqual([
    { ...openRouter("maker/one", "One", "Maker"), context: 1000, ...rates, pricedBy },
    {
      ...openRouter("~maker/latest", "~maker/latest", "~maker"),
      aliasOf: "maker/one",
      ...rates,
      pricedBy,
    },
    {
      ...openRouter("~maker/searching", "~maker/searching", "~maker"),
      aliasOf: "perplexity/one",
      pricedBy,
    },
    { ...openRouter("maker/dynamic", "maker/dynamic", "Maker"), pricedBy },
  ]);
});

/**
 * Each of the two is the dearer one in one direction, so the expected 0.000004 in and 0.000009 out
 * can only come from taking the highest of each field, not from choosing one provider.
 */
const cheap = { tag: "a/fp8", pricing: { prompt: "0.000001", completion: "0.000009" } };
const dear = { tag: "b", pricing: { prompt: "0.000004", completion: "0.000002", request: "0.01" } };

// One provider that searches or names no price takes the price from the whole model, even though
// the other could be read. The search provider is recognised by tag or by name, in upper or lower
// case.
test.each([
  [
    "all its providers",
    [cheap, dear],
    { priceIn: 0.000004, priceOut: 0.000009, priceRequest: 0.01 },
  ],
  ["nobody", [], null],
  ["a provider that searches", [cheap, { ...dear, tag: "Perplexity/x" }], null],
  [
    "a provider that searches, by name",
    [cheap, { ...dear, tag: "", provider_name: "perplexity" }],
    null,
  ],
  ["a provider without a price", [cheap, { tag: "b" }], null],
])("a writer served by %s", async (_who, endpoints, rates) => {
  // Served only under the alias's target. Reading the address of "~maker/latest" would end in a
  // 404.
  answers["/models/maker/one/endpoints"] = served(...endpoints);
  expect(await readTextProviders({ id: "~maker/latest", aliasOf: "maker/one" }, api)).toEqual(
    rates,
  );
});

test("a writer that searches has no price, and nothing is read", async () => {
  expect(await readTextProviders({ id: "perplexity/one" }, api)).toBeNull();
  expect(reads).toBe(0);
});

test("voices are listed by the character, music at its cited price", async () => {
  const voice = { supported_voices: ["alloy"] };
  // Characters are priced by the thousand: 0.00002 × 1000 is 0.02. A completion price above zero
  // means billing by the token, which leaves the price unknown, and a model without voices is not
  // listed.
  answers["/models?output_modalities=speech"] = data(
    { ...voice, id: "maker/voice", pricing: { prompt: "0.00002", completion: "0" } },
    { ...voice, id: "maker/free-to-ask", pricing: { prompt: "-1" } },
    { ...voice, id: "maker/by-token", pricing: { prompt: "0.0000005", completion: "0.000009" } },
    { id: "maker/mute", pricing: { prompt: "0.00002" }, supported_voices: [] },
  );
  // "constructor" is a name that plain objects inherit, so a careless lookup in the price table
  // would find something there. It must come out as a piece without a price and be dropped.
  answers["/models?output_modalities=all"] = data(
    { id: "google/lyria-3-pro-preview" },
    { id: "constructor" },
  );
  expect(await speechCatalog(api)).toEqual([
    {
      ...openRouter("maker/voice", "maker/voice", "Maker"),
      kind: "voice",
      ratios: [],
      resolutions: [],
      voices: ["alloy"],
      pricing: { kind: "voice", perThousandChars: 0.02 },
    },
    expect.objectContaining({ id: "maker/free-to-ask", pricing: { kind: "unknown" } }),
    expect.objectContaining({ id: "maker/by-token", pricing: { kind: "unknown" } }),
  ]);
  expect(await musicCatalog(api)).toEqual([
    {
      ...openRouter("google/lyria-3-pro-preview", "google/lyria-3-pro-preview", "Google"),
      kind: "music",
      ratios: [],
      resolutions: [],
      pricing: { kind: "music", perClip: 0.08 },
    },
  ]);
});

test("an answer that lists nothing fails the read", async () => {
  // A list under the wrong name, an empty one and one whose only entry has no id all count as no
  // list.
  for (const answer of [{ models: [{ id: "maker/one" }] }, data(), data({ name: "no id" })]) {
    answers["/models"] = answer;
    expect(await ending(textCatalog(api))).toBe(
      "Error: OpenRouter answered without a list of models.",
    );
  }
  // Nothing was set for this path, so the service's own refusal has to come through and not be
  // taken for an empty list.
  expect(await ending(videoCatalog(api))).toBe("Refusal 404: OpenRouter 404: {}");
  // Writers in place of what was asked for.
  const speech = "/models?output_modalities=speech";
  // The entry has an id but neither durations nor voices, so each reader's filter leaves nothing.
  answers["/videos/models"] = answers[speech] = data({ id: "maker/one" });
  for (const list of [videoCatalog, speechCatalog]) {
    expect(await ending(list(api))).toBe("Error: OpenRouter answered without a list of models.");
  }
  answers["/models/maker/one/endpoints"] = { data: { id: "maker/one" } };
  expect(await ending(readTextProviders({ id: "maker/one" }, api))).toBe(
    "Error: OpenRouter answered without a list of endpoints.",
  );
});
