/*
 * Pins how takes and journal lines become spending entries: what each adds to the total, how the
 * money is labelled, and in which order they come. Most tests feed spendingEntries records made by
 * hand. The last one writes through the handlers instead and compares the journal's sums with what
 * the mock service charged.
 */
import { expect, test } from "vitest";
import type { JournalEntry, Take } from "../../shared/records.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import type { WriteAsk } from "../../shared/writer/asks.ts";
import { openShow } from "../handlers/show.fixture.ts";
import { spendingEntries } from "./spending.ts";

/**
 * The lines share one runId, so those given together make a single run unless a test takes the id
 * away.
 */
const line = (task: string, members: Partial<JournalEntry> = {}): JournalEntry => ({
  runId: "run_1",
  at: "2026-01-01",
  provider: "openrouter",
  model: "maker/writer",
  task,
  estimateUsd: 0,
  ...members,
});
const reserved = line("episode (running)", { estimateUsd: 0.4231, modelLabel: "Writer" });

const ofRuns = (...journal: JournalEntry[]) => spendingEntries({ generations: [], journal });
const ofTakes = (...generations: Take[]) => spendingEntries({ generations, journal: [] });

// The amount counted stays exact while the amount shown is rounded: a hold of 0.4231 shows as
// 0.43, an estimate of 0.021 as 0.03, yet a known cost of 0.004 stays 0.004. A cost of 0 is still
// a cost, because runMoney asks whether one is recorded before it asks whether anything counts;
// the refused run has no cost and an estimate of 0, so it is not billed.
test.each<[journal: JournalEntry[], counted: number, money: object, more?: object]>([
  [[reserved], 0.4231, { code: "held", usd: 0.43 }, { task: "episode", estimateUsd: 0.4231 }],
  [
    [reserved, line("episode", { costUsd: 0.004 })],
    0.004,
    { code: "cost", usd: 0.004, estimated: false },
    { modelLabel: "Writer", estimateUsd: 0.4231 },
  ],
  [[line("recap", { estimateUsd: 0.021 })], 0.021, { code: "cost", usd: 0.03, estimated: true }],
  [
    [reserved, line("episode (stopped)", { estimateUsd: 0.3 })],
    0.3,
    { code: "may_be_billed", usd: 0.3 },
    { task: "episode", estimateUsd: 0.4231 },
  ],
  [[reserved, line("episode (refused)")], 0, { code: "not_billed" }],
  [
    [line("enhance", { costUsd: 0 })],
    0,
    { code: "cost", usd: 0, estimated: false },
    { kind: "doctor" },
  ],
])("the last line of a run says what it counts: %j", (journal, countedUsd, money, more = {}) => {
  // One entry, however many lines. Money comes from the last line, but the estimate comes from the
  // reservation and the label from the first line that has one, so both outlive a last line
  // without them.
  expect(ofRuns(...journal)).toEqual([expect.objectContaining({ countedUsd, money, ...more })]);
});

test("a take counts in the folder that it was made in", () => {
  const links = { productionId: "prod_1", shotId: "shot_1" };
  const importedFrom = { folderId: "prj_old", at: "2026-01-01" };
  // Five takes, four entries: the picture of origin "own" is left out. gen_4 was made for prod_2
  // while its links name prod_1, so it counts for prod_2 and loses the shot, which belongs to the
  // other production. gen_3 is a copy: it shows 0.1 but adds 0 here.
  const entries = ofTakes(
    take({ id: "gen_5", links }),
    take({ id: "gen_4", links, acquiredFor: "prod_2" }),
    take({ id: "gen_3", links, importedFrom }),
    take({ id: "gen_2", status: "failed" }),
    take({ id: "gen_1", origin: "own" }),
  );
  const cost = { code: "cost", usd: 0.1, estimated: true };
  expect(entries).toMatchObject([
    { id: "gen_5", countedUsd: 0.1, money: cost, ...links },
    { id: "gen_4", countedUsd: 0.1, money: cost, productionId: "prod_2", shotId: undefined },
    { id: "gen_3", countedUsd: 0, money: { code: "copy", usd: 0.1 }, productionId: undefined },
    { id: "gen_2", countedUsd: 0, money: { code: "not_billed" } },
  ]);
});

test("the newest come first, and lines of no run are runs of their own", () => {
  // Drops the runId, so each line is named by its place in the journal, counted from 1.
  const { runId: _none, ...loose } = line("brief");
  const journal = [loose, { ...loose, at: "2026-01-03" }, loose];
  const generations = [take({ createdAt: "2026-01-02" })];
  const ids = spendingEntries({ generations, journal }).map(({ id }) => id);
  // By time, journal-2 (3 January) stands before gen_1 (2 January). The other two share a time,
  // and then the greater id goes first: journal-3 before journal-1.
  expect(ids).toEqual(["journal-2", "gen_1", "journal-3", "journal-1"]);
});

test("what the writer's runs count is what the service charged", async () => {
  const { call, mock, store } = await openShow();
  // The write hands back the price and basis that it was just quoted.
  const write = async (ask: WriteAsk) => {
    const { usd, basis = "" } = await call("quoteWrite", ask);
    return call("write", ask, usd ?? 0, basis);
  };
  expect(await write({ what: "episode", n: 2 })).toMatchObject({ ok: true });
  // Set before the write that is to meet it. The answer cannot be used and the write fails, but
  // the service did the work and charged for it.
  mock.script("openrouter", "text", { text: "no JSON" });
  expect(await write({ what: "recap", productionId: "prod_one" })).toMatchObject({ ok: false });
  // A refusal by the service, which charges nothing; its run counts 0 and is filtered out below.
  mock.script("openrouter", "text", { status: 400 });
  expect(await write({ what: "episode", n: 3 })).toMatchObject({ ok: false });

  const charged = mock.work.filter(({ operation }) => operation === "text");
  const counted = ofRuns(...store.journal()).map(({ countedUsd }) => countedUsd);
  // Sorting without a comparator goes by text, which does no harm here as both lists are sorted
  // alike.
  expect(counted.filter((usd) => usd > 0).sort()).toEqual(
    charged.map(({ costUsd }) => costUsd).sort(),
  );
  // Without this, two empty lists would agree and the comparison would prove nothing.
  expect(charged).toHaveLength(2);
});
