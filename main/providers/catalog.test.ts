/*
 * Tests the catalog as a whole: what it offers before a fetch, what it keeps on disk, when it
 * fetches again and how it prices writers. The lists are read from a mock server, or from an
 * address where nothing answers, to play being offline. Each test gets a folder of its own, filled
 * with whatever cache it is about. The module functions are spied on, so that reads can be
 * counted, made to fail or held back.
 */
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { DEFAULT_TEXT_MODEL, FEATURED_TEXT } from "../../shared/catalog/entries.ts";
import { declaredModel, textModel } from "../../shared/catalog/fixtures.ts";
import { textPrice } from "../../shared/catalog/textRates.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import { createCatalog } from "./catalog.ts";
import { mockEndpoints } from "./hosts.ts";
import { musicCatalog, speechCatalog } from "./openrouter/mediaCatalog.ts";
import { readTextProviders, textCatalog } from "./openrouter/textCatalog.ts";
import { standIn } from "./standIn.fixture.ts";

// One read can be made to fail, or to wait, while the others reach the stand-in.
vi.mock(import("./openrouter/mediaCatalog.ts"), { spy: true });
vi.mock(import("./openrouter/textCatalog.ts"), { spy: true });

const { mock } = await standIn("openrouter");
const endpoints = mockEndpoints(mock.origin);
/**
 * An address on this machine that is expected to refuse connections, so every read fails at once.
 */
const noNetwork = mockEndpoints("http://127.0.0.1:1");
const profiles = mkdtempSync(join(tmpdir(), "mivo-catalog-"));
afterAll(() => rmSync(profiles, { recursive: true, force: true }));
/** What a desk has kept after its first fetch. */
let kept: Catalog;

/**
 * Makes a fresh folder, with catalog.json and text-providers.json only if their contents are
 * given. JSON.stringify drops fields that are undefined, so a test can take a field out of the
 * cache by setting it to undefined.
 */
function profile(catalog?: unknown, prices?: unknown) {
  const folder = mkdtempSync(join(profiles, "profile-"));
  const file = (name: string) => join(folder, name);
  if (catalog !== undefined) writeFileSync(file("catalog.json"), JSON.stringify(catalog));
  if (prices !== undefined) writeFileSync(file("text-providers.json"), JSON.stringify(prices));
  const read = (name: string) => JSON.parse(readFileSync(file(name), "utf8"));
  return { folder, file, read };
}

/**
 * Negative hours give a time to come.
 */
const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
const keysOf = (models: readonly { key: string }[]) => models.map(({ key }) => key);
const changed = vi.fn();

// Fetched once and shared by the tests, which spread it into new objects and leave it as it is.
beforeAll(async () => {
  kept = await createCatalog(profile().folder, endpoints, changed).load();
});
// Clears the counts and one-time answers of the test before; the counts checked below would
// otherwise add up across tests.
beforeEach(() => vi.resetAllMocks());

test("before anything was fetched the build's own models are there, and each load tries again", async () => {
  const { folder, file, read } = profile();
  // The folder is empty and nothing answers, so only the models built into the program are left.
  const offline = createCatalog(folder, noNetwork, changed);
  const first = offline.get();
  expect([keysOf(first.image), keysOf(first.video)]).toEqual([
    ["byteplus:dola-seedream-5-0-pro-260628"],
    ["byteplus:dreamina-seedance-2-5-260628"],
  ]);
  expect(keysOf(first.text)).toContain("anthropic:claude-sonnet-5-5");
  expect(first).toMatchObject({ music: [], fetchedAt: "1970-01-01T00:00:00.000Z", offline: true });
  expect(await offline.load()).toEqual(first);
  // A failed load leaves nothing fresh behind, so the second one tries as well: two calls.
  await offline.load();
  expect(textCatalog).toHaveBeenCalledTimes(2);

  const desk = createCatalog(folder, endpoints, changed);
  // Two loads at once, one of them forced, share a single fetch; the count goes from 2 to 3 and
  // not to 4.
  const [fetched] = await Promise.all([desk.load(), desk.load(true)]);
  expect(textCatalog).toHaveBeenCalledTimes(3);
  expect(fetched.offline).toBeUndefined();
  // The build's own model comes ahead of the fetched ones.
  expect(keysOf(fetched.image).slice(0, 3)).toEqual([
    "byteplus:dola-seedream-5-0-pro-260628",
    "openrouter:google/gemini-3.1-flash-image",
    "openrouter:google/gemini-3-pro-image",
  ]);
  expect(fetched.image[1]?.tags).toEqual(["14 refs", "fast"]);
  const writers = fetched.text.filter(({ provider }) => provider === "openrouter");
  expect(writers.slice(0, FEATURED_TEXT.length).map(({ id }) => id)).toEqual(FEATURED_TEXT);

  // Being offline is a state of the moment. Written to disk, it would still be claimed after the
  // next start.
  expect(read("catalog.json")).not.toHaveProperty("offline");
  // Only the file's owner may read and write it.
  expect(statSync(file("catalog.json")).mode & 0o777).toBe(0o600);
  // A new catalog on the same folder gives the same lists without any network, which shows that
  // they came from the file.
  expect(createCatalog(folder, noNetwork, changed).get()).toEqual(fetched);
});

test("a failed refresh keeps the last lists, and what fails of one what it last said", async () => {
  // At 13 hours the lists are due for a refresh, so load does go out and fail.
  const { folder } = profile({ ...kept, fetchedAt: hoursAgo(13) });
  const offline = await createCatalog(folder, noNetwork, changed).load();
  expect(offline).toMatchObject({ image: kept.image, music: kept.music, offline: true });

  // Speech and music fail once, and the request for prices is answered with 503, while the other
  // lists arrive.
  vi.mocked(speechCatalog).mockRejectedValueOnce(new Error("down"));
  vi.mocked(musicCatalog).mockRejectedValueOnce(new Error("down"));
  mock.script("openrouter", "prices", { status: 503 });
  const desk = createCatalog(folder, endpoints, changed);
  const partly = await desk.load();
  // The lists whose read failed are those kept before. The time is new, yet audioRead is not set;
  // that is what makes the next load ask again, although the lists are only moments old.
  expect(partly).toEqual({ ...kept, audioRead: undefined, fetchedAt: partly.fetchedAt });
  expect(Date.parse(partly.fetchedAt)).toBeGreaterThan(Date.now() - 60_000);
  // The next look asks again.
  expect((await desk.load()).audioRead).toBe(true);
});

/**
 * Copies the writers without pricedBy, as a cache that lacks this field would hold them.
 */
const withoutPricedBy = () => kept.text.map(({ pricedBy, ...model }) => model);
// Each row changes one thing in a good cache and says how many fetches a load then needs. Age
// alone calls for none at 11 hours and for one at 12 hours and a minute. A time to come or one
// that can't be read counts as old, and a damaged entry costs a fetch just as a missing list does.
test.each<[what: string, cache: () => object, fetches: number]>([
  ["11 hours old", () => ({ fetchedAt: hoursAgo(11) }), 0],
  ["12 hours and a minute old", () => ({ fetchedAt: hoursAgo(12 + 1 / 60) }), 1],
  ["from a day to come", () => ({ fetchedAt: hoursAgo(-24) }), 1],
  ["without a time that reads", () => ({ fetchedAt: "yesterday" }), 1],
  ["without a time", () => ({ fetchedAt: undefined }), 1],
  ["without a mark of its form", () => ({ audioRead: undefined }), 1],
  ["without prices by provider", () => ({ text: withoutPricedBy() }), 1],
  ["without music", () => ({ music: undefined }), 1],
  ["without pictures", () => ({ image: undefined }), 1],
  ["with a model without a price", () => ({ voice: [{ ...kept.voice[0], pricing: null }] }), 1],
  [
    "with a clip model without the amounts of its price",
    () => ({ video: [{ ...kept.video[1], pricing: { kind: "video-skus" } }] }),
    1,
  ],
  ["with half a writer's price", () => ({ text: [{ ...kept.text[0], priceTiers: [null] }] }), 1],
])("a cache %s", async (_what, cache, fetches) => {
  const desk = createCatalog(profile({ ...kept, ...cache() }).folder, endpoints, changed);
  // Whatever the cache lacks, there is a catalog to work with.
  expect(desk.get().video.length).toBeGreaterThan(0);
  const loaded = await desk.load();
  expect(textCatalog).toHaveBeenCalledTimes(fetches);
  // Whether it was fetched or not, the outcome is the full catalog; just the time may differ.
  expect(loaded).toEqual({ ...kept, fetchedAt: loaded.fetchedAt });
});

test("a kept price that is none counts as none", () => {
  // The default writer and a clip model are taken from the kept lists, and each is given a price
  // of "-1".
  const [writer, clip] = [kept.text.find(({ key }) => key === DEFAULT_TEXT_MODEL), kept.video[1]];
  const pricing = { kind: "video-skus", skus: { duration_seconds: "-1" } };
  const { folder } = profile({
    ...kept,
    video: [{ ...clip, pricing }],
    text: [{ ...writer, priceOut: "-1" }],
  });
  // The text "-1" has an allowed type, so the cache is accepted and the single prices are dropped:
  // the clip's becomes unknown, the writer loses priceOut. Both stand last, after the build's own
  // models.
  const { video, text } = createCatalog(folder, endpoints, changed).get();
  expect(video.at(-1)).toEqual({ ...clip, pricing: { kind: "unknown" } });
  expect(text.at(-1)).toMatchObject({ key: DEFAULT_TEXT_MODEL });
  expect(text.at(-1)).not.toHaveProperty("priceOut");
});

test("the build's own models, the previews and the models on hold are those of the moment", () => {
  const runware = declaredModel("runware:bytedance:seedream@5.0-pro");
  // A model under the same provider that the build does not declare. It is written to the cache to
  // see that the cache can't bring it in.
  const old = { ...runware, id: "old", key: "runware:old" };
  const { folder } = profile({ ...kept, image: [old, ...kept.image] });
  let previews = false;
  const held = new Set<string>();
  // Previews and held models are passed as functions, so each get sees their present value; the
  // test changes both without making a new catalog.
  const desk = createCatalog(
    folder,
    endpoints,
    changed,
    () => previews,
    () => held,
  );
  // Neither the old model nor the declared preview shows while previews are off.
  expect(desk.get().image).toEqual(kept.image);
  previews = true;
  // The preview goes in after the first of the build's own models, ahead of the fetched ones.
  expect(keysOf(desk.get().image).slice(0, 2)).toEqual([kept.image[0]?.key, runware.key]);
  // Being on hold outweighs previews, and it works on a fetched clip model just as on a declared
  // one.
  held.add(runware.key);
  held.add("openrouter:google/veo-3.1");
  expect(desk.get().image).toEqual(kept.image);
  expect(keysOf(desk.get().video)).not.toContain("openrouter:google/veo-3.1");
});

/* Writers' prices */

const priceOf = (catalog: Catalog, key = DEFAULT_TEXT_MODEL) => textPrice(catalog.text, key);
/**
 * What the writer on its own Anthropic key costs before any provider was read. The same writer
 * through OpenRouter has no price until then.
 */
const listPrice = { priceIn: 0.000002, priceOut: 0.00001 };

test("a writer is priced once its providers were read, and so is its twin on a key of its own", async () => {
  const { folder, read } = profile(kept);
  const desk = createCatalog(folder, endpoints, changed);
  expect([priceOf(desk.get()), priceOf(desk.get(), "anthropic:claude-sonnet-5-5")]).toEqual([
    null,
    listPrice,
  ]);
  // Three times the list price, so that it is plain which of the two is in use.
  const dearer = { priceIn: 0.000006, priceOut: 0.00003 };
  vi.mocked(readTextProviders).mockResolvedValueOnce(dearer);
  // Both keys stand for one model, so one reading answers both; the mocked answer is good for a
  // single call.
  await desk.readPrices([DEFAULT_TEXT_MODEL, "anthropic:claude-sonnet-5-5"]);
  expect([priceOf(desk.get()), priceOf(desk.get(), "anthropic:claude-sonnet-5-5")]).toEqual([
    dearer,
    dearer,
  ]);
  expect(changed).toHaveBeenCalledTimes(1);
  // The reading is filed under the OpenRouter key, with the model it was taken of, so that an
  // alias that moves on can be told from it later.
  expect(read("text-providers.json")).toMatchObject({
    [DEFAULT_TEXT_MODEL]: { rates: dearer, of: "anthropic/claude-sonnet-5.5" },
  });

  // The second catalog finds the reading in the file. The counts stay at one read and one change,
  // both from the first catalog.
  const next = createCatalog(folder, endpoints, changed);
  await next.readPrices([DEFAULT_TEXT_MODEL]);
  expect(priceOf(next.get())).toEqual(dearer);
  expect([vi.mocked(readTextProviders).mock.calls.length, changed.mock.calls.length]).toEqual([
    1, 1,
  ]);
});

/**
 * An alias names whichever model is the latest, so its price is good only as long as aliasOf stays
 * the same.
 */
const alias = "openrouter:~maker/latest";
const rates = { priceIn: 1, priceOut: 2 };
// Says for each kind of reading whether the providers are asked again. A reading holds if it is
// recent, undamaged and of the model to which the alias leads now: the one of "maker/old" is an
// hour old and still read again. An alias without a target and a writer of another service are not
// asked about at all, but an OpenRouter writer that is in no list is.
test.each<[what: string, key: string, reading: unknown, reads: number]>([
  ["a fresh reading", alias, { rates, readAt: hoursAgo(11), of: "maker/new" }, 0],
  ["an old reading", alias, { rates, readAt: hoursAgo(13), of: "maker/new" }, 1],
  ["a reading without a time", alias, { rates, readAt: "", of: "maker/new" }, 1],
  ["a reading of the model before", alias, { rates, readAt: hoursAgo(1), of: "maker/old" }, 1],
  ["a damaged reading", alias, { rates: { priceIn: -1 }, readAt: hoursAgo(1) }, 1],
  ["an alias that leads nobody knows where", "openrouter:~maker/lost", undefined, 0],
  ["a writer that is in no list", "openrouter:maker/unlisted", undefined, 1],
  ["a writer of another service", "openai:gpt-6.1-sol", undefined, 0],
])("%s", async (_what, key, reading, reads) => {
  const pricedBy = "list";
  const text = [
    textModel(alias, { aliasOf: "maker/new", pricedBy }),
    textModel("openrouter:~maker/lost", { pricedBy }),
  ];
  const desk = createCatalog(
    profile({ ...kept, text }, { [key]: reading }).folder,
    endpoints,
    changed,
  );
  // The read fails wherever one takes place, so the prices stay as they were and the change
  // callback is expected to stay silent in every row.
  vi.mocked(readTextProviders).mockRejectedValueOnce(new Error("down"));
  await desk.readPrices([key]);
  expect([vi.mocked(readTextProviders).mock.calls.length, changed.mock.calls.length]).toEqual([
    reads,
    0,
  ]);
});

test("a writer's last price stays where it can't be read again", async () => {
  const text = [textModel(alias, { aliasOf: "maker/new", pricedBy: "list" })];
  // Too old to be left alone, but of the right model: a read is tried, fails, and the old rates go
  // on being used instead of none.
  const old = { rates, readAt: hoursAgo(13), of: "maker/new" };
  const desk = createCatalog(
    profile({ ...kept, text }, { [alias]: old }).folder,
    endpoints,
    changed,
  );
  vi.mocked(readTextProviders).mockRejectedValueOnce(new Error("down"));
  await desk.readPrices([alias]);
  expect(priceOf(desk.get(), alias)).toEqual(rates);
});

test("twenty writers are read eight at a time, none of them twice", async () => {
  // Holds the answers back: each read adds a function that completes it, so the length shows how
  // many reads are under way.
  const waiting: (() => void)[] = [];
  vi.mocked(readTextProviders).mockImplementation(
    () => new Promise((resolve) => waiting.push(() => resolve(rates))),
  );
  const keys = Array.from({ length: 20 }, (_, i) => `openrouter:maker/${i}`);
  const desk = createCatalog(profile(kept).folder, endpoints, changed);
  // The keys are given twice within one call and once more in a second call at the same time;
  // still just twenty reads may come of it.
  const both = Promise.all([desk.readPrices([...keys, ...keys]), desk.readPrices(keys)]);
  const groups: number[] = [];
  // Waits until a group has started, notes its size and then answers it whole, which lets the next
  // one begin. Were a single read let through too many, the sizes would no longer be 8, 8 and 4.
  while (groups.length < 3) {
    await expect.poll(() => waiting.length).toBeGreaterThan(0);
    groups.push(waiting.length);
    // The array is emptied before the answers go out, so the reads that follow are counted from
    // zero.
    for (const answer of waiting.splice(0)) answer();
  }
  await both;
  expect(groups).toEqual([8, 8, 4]);
  // One notice for all twenty prices, and none of its own for the second call.
  expect(changed).toHaveBeenCalledTimes(1);
});
