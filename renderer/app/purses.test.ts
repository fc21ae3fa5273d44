/*
 * Checks which prepaid accounts get a row and how much each is said to have left. The builders put
 * a balance of 5 at 10:00 and takes before or after it, and left cuts the rows down to name and
 * amount.
 */
import { expect, test } from "vitest";
import { providerSpec } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId, Take } from "../../shared/records.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import { providerPurseRows } from "./purses.ts";

const at = (time: string) => `2026-03-14T${time}:00.000Z`;
/**
 * The given members come last, so a test can replace any default.
 */
const account = (id: ProviderId, members: Partial<ProviderInfo> = {}): ProviderInfo => ({
  ...providerSpec(id),
  connected: true,
  checkedAt: at("10:00"),
  account: [{ key: "spendable", usd: 5, bound: "balance", complete: true }],
  ...members,
});
const billed = (id: string, costUsd: number, finishedAt: string): Take =>
  take({ id, status: "succeeded", costUsd, costSource: "provider", finishedAt });

const left = (...asked: Parameters<typeof providerPurseRows>) =>
  providerPurseRows(...asked).map((row) => [row.name, row.left]);

test("what was spent since a balance was read is no longer in it", () => {
  const takes = [
    take({ id: "gen_1", status: "running", estimateUsd: 0.4 }),
    billed("gen_2", 0.25, at("10:05")),
    billed("gen_3", 0.25, at("09:55")),
  ];
  // 5 less the running estimate of 0.4 and the 0.25 billed at 10:05 is 4.35. What was billed at
  // 09:55 was already gone from the balance read at 10:00.
  expect(left({}, [account("openrouter")], takes)).toEqual([["OpenRouter", 4.35]]);
  const spent = [take({ id: "gen_1", status: "running", estimateUsd: 9 })];
  // 5 less 9 would be -4; the row stops at 0.
  expect(left({}, [account("openrouter")], spent)).toEqual([["OpenRouter", 0]]);
});

test("an account shows where something is made through it, and an amount where one was read", () => {
  const providers = [account("openrouter", { error: "offline" }), account("runware")];
  const withRunware = [
    ["OpenRouter", null],
    ["Runware", 5],
  ];
  // Runware is connected but no model names it, so it has no row. OpenRouter keeps its row even
  // with an error, but without an amount.
  expect(left({}, providers, [])).toEqual([["OpenRouter", null]]);
  expect(left({ models: { video: "runware:a:b" } }, providers, [])).toEqual(withRunware);
  // Without a show the extra model keys count alone. The byteplus key adds no row, since rows come
  // only from the prepaid ids.
  expect(left(undefined, providers, [], ["runware:a:b", "byteplus:c"])).toEqual(withRunware);
});
