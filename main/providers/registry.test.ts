/*
 * Checks that the registry has an operation for what the catalog promises, and that guarded
 * adapters word their failures rightly. The guard tests wrap a made-up adapter whose calls reject
 * with a given failure, then compare the string that ending makes of it.
 */
import { expect, test } from "vitest";
import { DIRECT_MODELS } from "../../shared/catalog/entries.ts";
import { seedance } from "../../shared/catalog/fixtures.ts";
import { PROVIDERS } from "../../shared/catalog/providers.ts";
import type { ClipAsk, MediaAdapter } from "./contracts.ts";
import { ending } from "./endings.fixture.ts";
import { Refusal, Uncertain } from "./failures.ts";
import { guarded, mediaAdapters } from "./registry.ts";

const OPERATIONS = { image: "picture", video: "clip", voice: "speech" } as const;
/**
 * One row for each provider and kind; text is left out because OPERATIONS has no entry for it.
 */
const MAKES = PROVIDERS.flatMap(({ id, capabilities }) =>
  capabilities.flatMap((kind) => (kind === "text" ? [] : [{ id, kind }])),
);

test.each(MAKES)("an account with $id makes a take of the kind $kind", ({ id, kind }) => {
  expect(mediaAdapters().get(id)).toHaveProperty(OPERATIONS[kind]);
  // OpenRouter lists its own.
  if (id === "openrouter") return;
  expect(DIRECT_MODELS).toContainEqual(expect.objectContaining({ provider: id, kind }));
});

const ctx = { key: "key", base: "" };
const audio = { data: Buffer.from("mp3"), mediaType: "audio/mpeg" };
const ask: ClipAsk = {
  model: seedance,
  prompt: "It opens",
  durationSec: 5,
  resolution: "720p",
  ratio: "9:16",
  audio: false,
  frames: [],
  references: [],
  assetIds: [],
};

/**
 * The guard treats submit as a paid call but poll as a free one, so both must reject for the
 * difference to show.
 */
const refusing = (refusals: MediaAdapter["refusals"], refusal: Refusal): MediaAdapter => ({
  id: "openrouter",
  pollEveryMs: 1,
  refusals,
  revoice: () => Promise.reject(refusal),
  clip: { submit: () => Promise.reject(refusal), poll: () => Promise.reject(refusal) },
});

const BILLED = "Uncertain: no — the provider may bill a refused request.";

// Under may-be-billed a 400 makes a send Uncertain, while a poll keeps its Refusal. A 401 refuses
// the key, and a Refusal may come without a status; both pass unchanged.
test.each<[MediaAdapter["refusals"], status: number | undefined, sends: string, poll: string]>([
  ["may-be-billed", 400, BILLED, "Refusal 400: no"],
  ["may-be-billed", 401, "Refusal 401: no", "Refusal 401: no"],
  ["may-be-billed", undefined, "Refusal: no", "Refusal: no"],
  ["not-billed", 400, "Refusal 400: no", "Refusal 400: no"],
])("a provider whose refusals are %s refuses with %s", async (refusals, status, sends, poll) => {
  const { revoice, clip } = guarded(refusing(refusals, new Refusal("no", status)));
  const remote = { id: "7", submittedAt: "" };
  // Operations are optional in the contract, so the call may give undefined; Promise.resolve hands
  // ending a promise either way.
  expect(await ending(Promise.resolve(revoice?.(ctx, { voice: "river", audio })))).toBe(sends);
  expect(await ending(Promise.resolve(clip?.submit(ctx, ask)))).toBe(sends);
  expect(await ending(Promise.resolve(clip?.poll(ctx, remote, "video")))).toBe(poll);
});

test("the key is hidden in the service's own words, too", async () => {
  // The key stands in said and not in the message, so hiding it in the message alone would fail
  // here.
  const failure = new Uncertain("No sound came.", undefined, { said: "Unknown key: a1b2c3d4" });
  const { revoice } = guarded({
    ...refusing("not-billed", new Refusal("no")),
    revoice: () => Promise.reject(failure),
  });
  // This key must equal the one in the words, as the guard hides the key of the call at hand.
  const asked = revoice?.({ ...ctx, key: "a1b2c3d4" }, { voice: "river", audio });
  expect(await ending(Promise.resolve(asked))).toBe(
    "Uncertain: No sound came. It says: Unknown key: …",
  );
});
