/*
 * Holds admitBatch and batchShort to their rules: which reason for refusal wins when several
 * apply, and how prices, sums and balances are rounded before they are compared. Small builders
 * make takes and batches that would pass, and each test spoils just the members it is about.
 * Accounts are plain functions here, so nothing is read from disk or from a provider.
 */
import { expect, test } from "vitest";
import { BLOCKS } from "../../shared/catalog/takeSentences.ts";
import { admitBatch, type Batch, type BatchTake, batchShort } from "./admission.ts";

const READ = "2026-01-01T12:00:00.000Z";
const purse = { usd: 1, complete: true, readAt: READ };

/**
 * The shown price follows the quote, so a take passes the price check unless a test sets another
 * one. A null quote leaves nothing shown.
 */
const asked = (usd: number | null, members: Partial<BatchTake> = {}): BatchTake => ({
  model: "Model",
  provider: "openrouter",
  providerName: "OpenRouter",
  quote: { usd },
  shown: usd ?? undefined,
  ...members,
});

const batch = (takes: BatchTake[], members: Partial<Batch> = {}): Batch => ({
  takes,
  spent: 0,
  budget: undefined,
  // One dollar for whichever provider is asked. In the balance row 0.6 + 0.401 = 1.001 is rounded
  // up to 1.01, a cent too much.
  purse: () => purse,
  held: () => 0,
  ...members,
});

/**
 * It has a price, so that the block itself refuses it and not a missing amount.
 */
const blocked = { usd: 0.1, ...BLOCKS.describeShot };
const ask = { provider: "OpenRouter", why: "incomplete" } as const;
/**
 * A button of 0.70 covers quotes up to 0.70. This one is above it, and the refusal names it
 * rounded up, as 0.71.
 */
const dear = asked(0.701, { shown: 0.7 });
const asking = asked(0.5, { quote: { usd: 0.5, ask } });

// Every row holds what the rows below it are refused for.
test.each<[string, Batch, unknown]>([
  [
    "a take that can't go",
    batch([dear, asking, asked(0.1, { quote: blocked })], { budget: 0, purse: () => purse }),
    { code: "take", index: 2, model: "Model", ...BLOCKS.describeShot },
  ],
  [
    "a take without a price",
    batch([dear, asked(null)], { budget: 0 }),
    { code: "take", index: 1, model: "Model", blocked: "Model publishes no readable price." },
  ],
  [
    "a price above the one shown",
    batch([asking, dear], { budget: 0 }),
    { code: "price", index: 1, model: "Model", usd: 0.71 },
  ],
  ["an open question", batch([asked(0.6), asking], { budget: 0 }), { code: "ask", ask }],
  [
    "the budget",
    batch([asked(0.6), asked(0.666)], { spent: 1, budget: 2 }),
    {
      code: "budget",
      reason: { code: "over_budget", spent: 1, budget: 2, estimate: 1.266, takes: 2 },
    },
  ],
  [
    "the balance",
    batch([asked(0.6), asked(9, { provider: "byteplus" }), asked(0.401)], { budget: 20 }),
    {
      code: "balance",
      reason: {
        code: "balance_short",
        provider: "OpenRouter",
        left: 1,
        held: 0,
        estimate: 1.01,
        complete: true,
        readAt: READ,
        takes: 2,
      },
    },
  ],
  ["nothing", batch([asked(0.6), asked(0.4)], { budget: 1 }), null],
  [
    "nothing, where it fits the budget exactly",
    batch([asked(0.1)], { spent: 0.2, budget: 0.3 }),
    null,
  ],
])("a batch is held back by %s", (_, refused, refusal) => {
  expect(admitBatch(refused)).toEqual(refusal);
});

// Both sides count in whole cents, rounded up: 0.696 on a button of 0.691 goes, for the button
// stands for 0.70. An undefined price counts as -1, which refuses even a free quote.
test.each([
  [0.7, 0.7, true],
  [0.7000000000001, 0.7, true],
  [0.696, 0.691, true],
  [0.701, 0.7, false],
  [0, undefined, false],
  [0, Number.NaN, false],
  [0, -1, false],
])("a quote of %d on a button of %d: may it go? %s", (usd, shown, goes) => {
  expect(admitBatch(batch([asked(usd, { shown })])) === null).toBe(goes);
});

test("takes that each stay within their cent may not pass the sum on their button", () => {
  // The buttons add up to 30 × 0.0401 = 1.203, shown as 1.21. Quotes of 0.0403 make 1.209 and fit,
  // quotes of 0.0404 make 1.212 and don't, though each is far below its own 0.05.
  const thirty = (usd: number) => Array.from({ length: 30 }, () => asked(usd, { shown: 0.0401 }));
  // More than the usual dollar, or the balance would refuse the batch that has to pass.
  const rich = { purse: () => ({ ...purse, usd: 9 }) };
  expect(admitBatch(batch(thirty(0.0403), rich))).toBeNull();
  const refusal = { code: "price", index: 0, model: "Model", usd: 0.05 };
  expect(admitBatch(batch(thirty(0.0404), rich))).toEqual(refusal);
});

test("a spend that nobody knows passes every budget", () => {
  // No comparison with NaN is true. passesBudget therefore negates "at most the budget"; written
  // as "more than the budget", it would let this batch go.
  const unknown = { spent: Number.NaN, budget: 100 };
  expect(admitBatch(batch([asked(0.1)], unknown))?.code).toBe("budget");
});

test("a balance is held against the sum that the press shows", () => {
  // batchShort reads the price from the take itself, not from its quote. Thirteen times 0.0038 is
  // 0.0494, so the sum is 0.05; rounding line by line would make it 0.13.
  const takes = Array.from({ length: 13 }, () => ({ ...asked(0.0038), usd: 0.0038 }));
  const short = (usd: number) =>
    batchShort({ takes, purse: () => ({ ...purse, usd }), held: () => 0.2 });
  // With 0.2 held, 0.24 leaves 0.04 for a sum of 0.05. At 0.25 the sum fits exactly, and that is
  // enough.
  expect(short(0.24)).toMatchObject({ estimate: 0.05, takes: 13 });
  expect(short(0.25)).toBeNull();
});
