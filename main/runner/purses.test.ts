/*
 * Covers the money side of a paid request: whether a prepaid balance is enough, whether the
 * creator is asked first, what runs have cost since a reading, when to read again, and which takes
 * a balance may not show yet. The cases share one reading of a dollar at noon, with moments a
 * second before and after it.
 */
import { expect, test } from "vitest";
import type { JournalEntry } from "../../shared/records.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import {
  balanceShort,
  createPrepaidLedger,
  focusRead,
  paidRunChecks,
  spendingAsk,
  spentByRunsSince,
} from "./purses.ts";

const READ = "2026-01-01T12:00:00.000Z";
const BEFORE = "2026-01-01T11:59:59.000Z";
const AFTER = "2026-01-01T12:00:01.000Z";
const purse = { usd: 1, complete: true, readAt: READ };
const openRouter = { provider: "openrouter", providerName: "OpenRouter", purse } as const;
const bytePlus = { provider: "byteplus", providerName: "BytePlus ModelArk", purse: null } as const;

// Seventy cents are free. 0.695 is raised to 0.70 and just fits, 0.701 becomes 0.71 and doesn't.
// An estimate that is infinite or null gives no verdict, so it isn't called short.
test.each([
  [0.695, false],
  [0.7, false],
  [0.701, true],
  [Number.POSITIVE_INFINITY, false],
  [null, false],
])("a dollar with thirty cents held: is it short of %d? %s", (estimate, short) => {
  expect(balanceShort({ ...openRouter, held: 0.3, estimate }) !== null).toBe(short);
});

test("a short balance says what was read, and the price as it is", () => {
  const upTo = { ...purse, complete: false, missing: "balance" as const };
  // The estimate is reported as 0.701, though 0.71 was what got compared.
  expect(balanceShort({ ...openRouter, purse: upTo, held: 0.3, estimate: 0.701 })).toEqual({
    code: "balance_short",
    provider: "OpenRouter",
    left: 1,
    held: 0.3,
    estimate: 0.701,
    complete: false,
    missing: "balance",
    readAt: READ,
  });
  // Five dollars against one, and still not short: this provider isn't prepaid, so its balance
  // isn't held against the price.
  expect(balanceShort({ ...bytePlus, purse, held: 0, estimate: 5 })).toBeNull();
});

const unasked = { budget: undefined, answered: false };

// A budget of 0 is a budget too, so nothing is asked; only undefined means that none was set.
test.each([
  ["with a budget", { ...bytePlus, ...unasked, budget: 0 }, undefined],
  ["once answered", { ...bytePlus, ...unasked, answered: true }, undefined],
  ["on a bill that comes later", { ...bytePlus, ...unasked }, "postpaid"],
  ["on a known balance", { ...openRouter, ...unasked }, undefined],
  ["on an unread balance", { ...openRouter, ...unasked, purse: null }, "incomplete"],
  [
    "on half a balance",
    { ...openRouter, ...unasked, purse: { ...purse, complete: false } },
    "incomplete",
  ],
])("the question before spending %s", (_, facts, why) => {
  expect(spendingAsk(facts)?.why).toBe(why);
});

test("a free writer run is never held back for money", () => {
  const broke = {
    ...openRouter,
    ...unasked,
    purse: { ...purse, usd: 0, complete: false },
    held: 0,
  };
  // A worst case of 0 skips both checks, whatever the balance; one cent is enough to bring both
  // back.
  expect(paidRunChecks({ ...broke, worst: 0 })).toEqual({ short: null, ask: null });
  expect(paidRunChecks({ ...broke, worst: 0.01 })).toMatchObject({
    short: { estimate: 0.01 },
    ask: { why: "incomplete" },
  });
});

test("runs count by their outcomes since the reading", () => {
  const line = (members: Partial<JournalEntry>): JournalEntry => ({
    at: AFTER,
    provider: "openrouter",
    model: "m",
    task: "show",
    estimateUsd: 0.5,
    ...members,
  });
  const journal = [
    line({ costUsd: 0.12345 }),
    line({ task: "show (interrupted)" }),
    line({ reservation: true }),
    line({ task: "show (running)" }),
    line({ at: BEFORE }),
    line({ provider: "anthropic" }),
  ];
  // Only the first two lines count: 0.12345 as billed and 0.5 by estimate, since the interrupted
  // run has no bill. Their sum 0.62345 is rounded to four decimals.
  expect(spentByRunsSince("openrouter", journal, READ)).toBe(0.6235);
  // Without a reading the date is not a number, no line compares as later, and the sum is 0.
  expect(spentByRunsSince("openrouter", journal, undefined)).toBe(0);
});

// From ten seconds on it reads at once. Sooner, it reads only if credit was sought after the
// reading or the balance was short, two seconds after that reading: 500 ms leave 1500 to wait,
// 3000 ms leave none.
test.each([
  [12_000, {}, 0],
  [5_000, {}, null],
  [500, { creditAt: 1 }, 1_500],
  [500, { short: true }, 1_500],
  [3_000, { short: true }, 0],
])("back at the window %d ms after a reading, with %o", (since, waiting, wait) => {
  const times = { now: since, readAt: 0, creditAt: 0, short: false, ...waiting };
  expect(focusRead(times)).toBe(wait);
});

test("an ended take is kept until a balance shows it", () => {
  const ledger = createPrepaidLedger(["openrouter"]);
  ledger.note(take({ id: "gen_running", status: "running" }));
  ledger.note(take({ id: "gen_old", finishedAt: BEFORE }));
  ledger.note(take({ id: "gen_new", status: "running" }));
  // Takes the place of the running record with the same id, so the take is listed once and now has
  // an end.
  ledger.note(take({ id: "gen_new", finishedAt: AFTER }));
  ledger.note(take({ id: "gen_other", provider: "byteplus" }));
  const ids = (since?: string) => ledger.on("openrouter", since).map(({ id }) => id);
  // With no reading given, nothing is let go, not even the take that ended before noon.
  expect(ids()).toEqual(["gen_running", "gen_old", "gen_new"]);
  expect(ids(READ)).toEqual(["gen_running", "gen_new"]);
  // The call with a reading deleted the old take from the ledger, so it stays away when asked
  // without one.
  expect(ids()).toEqual(["gen_running", "gen_new"]);
});
