/*
 * Checks the settings and price of a first take, and which model wins in a pool. Most pools hold
 * made-up pictures at a flat price, so the winner follows from price, rank, connected accounts and
 * budget alone.
 */
import { expect, test } from "vitest";
import type { ProviderId } from "../records.ts";
import { FEATURED_IMAGE } from "./entries.ts";
import { cheapestGood, firstTakeParams, firstTakeQuote } from "./firstTake.ts";
import { mediaModel, seedance, seedream } from "./fixtures.ts";
import type { MediaModel } from "./types.ts";

/**
 * Taken from the catalog by position, so the tests on rank keep their meaning when the featured
 * ids change.
 */
const [first = "", second = "", third = ""] = FEATURED_IMAGE;
const picture = (id: string, perImage: number, provider: ProviderId = "openrouter") =>
  mediaModel("image", id, { kind: "image", perImage }, { provider });

const chosen = (
  models: MediaModel[],
  connected: ProviderId[],
  choice: { budgetUsd?: number; prefer?: ProviderId } = {},
) => cheapestGood(models, "image", (id) => connected.includes(id), choice)?.model.key;

test("a first clip is as near to five seconds at 720p as its model goes", () => {
  // Neither 5 seconds nor 720p is on offer, so the next wishes in order apply: 6 before 4, and
  // 768p.
  const model = { ...seedance, durations: [4, 6, 8], resolutions: ["1080p", "768p"] };
  expect(firstTakeParams(model)).toEqual({
    ratio: "16:9",
    resolution: "768p",
    durationSec: 6,
    audio: true,
  });
  expect(firstTakeQuote(seedance)).toBe(1.1652);
});

test("only what the creator can reach is considered, OpenRouter's while nothing is connected", () => {
  const models = [seedream, picture(first, 0.01)];
  expect(chosen(models, [])).toBe(`openrouter:${first}`);
  expect(chosen(models, ["byteplus"])).toBe(seedream.key);
  // Its provider is BytePlus, and with nothing connected the pool holds OpenRouter's models alone.
  expect(chosen([seedream], [])).toBeUndefined();
});

test("the cheapest featured picture wins, and any other only when none of them has a price", () => {
  const unpriced = mediaModel("image", first, { kind: "unknown" });
  const plain = picture("some/model", 0.001);
  expect(chosen([plain, picture(second, 0.02), picture(third, 0.03)], [])).toBe(
    `openrouter:${second}`,
  );
  expect(chosen([plain, unpriced], [])).toBe(plain.key);
});

test("equal prices go by rank, then by key", () => {
  expect(chosen([picture(third, 0.02), picture(second, 0.02)], [])).toBe(`openrouter:${second}`);
  // Price and rank are equal here, which leaves the key to decide, whatever the order in the pool.
  const direct = [picture("b", 0.02, "byteplus"), picture("a", 0.02, "byteplus")];
  expect(chosen(direct, ["byteplus"])).toBe("byteplus:a");
});

test("a preferred account wins among what fits the budget, and the cheapest is told even past it", () => {
  const models = [
    picture(first, 0.0299),
    picture("dear", 0.0301, "byteplus"),
    picture("cheap", 0.01, "runware"),
  ];
  const all: ProviderId[] = ["openrouter", "byteplus", "runware"];
  // Counted up to whole cents, 0.0299 fits a budget of 0.03 and 0.0301 does not. NaN sets no
  // limit. Nothing fits 0.001, so the cheapest is returned all the same.
  const cases: [ProviderId, number | undefined, string][] = [
    ["openrouter", 0.03, `openrouter:${first}`],
    ["byteplus", 0.03, "runware:cheap"],
    ["byteplus", Number.NaN, "byteplus:dear"],
    ["byteplus", 0.001, "runware:cheap"],
  ];
  for (const [prefer, budgetUsd, key] of cases) {
    expect(chosen(models, all, { prefer, ...(budgetUsd !== undefined && { budgetUsd }) })).toBe(
      key,
    );
  }
  // The preferred account is not connected, so its picture is not in the pool at all.
  expect(chosen(models, ["openrouter", "runware"], { prefer: "byteplus" })).toBe("runware:cheap");
});
