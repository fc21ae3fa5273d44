import { expect, test } from "vitest";
import type { JournalEntry, Production, Take } from "../records.ts";
import { shownSpend, spendOf } from "./spend.ts";
import { take } from "./takes.fixture.ts";

const line = (members: Partial<JournalEntry>): JournalEntry => ({
  runId: "run_1",
  at: "2026-01-01T00:00:00.000Z",
  provider: "openrouter",
  model: "maker/writer",
  task: "episode",
  estimateUsd: 0,
  ...members,
});

const third = { id: "prod_3", episode: 3 } as Production;

test("takes and the last line of each run make the spend", () => {
  const spend = spendOf(
    [
      take({ costUsd: 0.0412, costSource: "provider", links: { productionId: "prod_3" } }),
      take({ status: "running", estimateUsd: 0.021, provider: "byteplus" }),
      take({ status: "failed" }),
      take({ importedFrom: { folderId: "prj_1", at: "" }, estimateUsd: 5 }),
      take({ origin: "own", estimateUsd: 0 }),
    ],
    [
      line({ task: "episode (running)", estimateUsd: 0.4, episode: 3 }),
      line({ costUsd: 0.013, episode: 3 }),
      line({ runId: "run_2", task: "recap (running)", estimateUsd: 0.25, reservation: true }),
      line({ runId: "run_3", task: "show (refused)" }),
    ],
    [third],
  );
  expect(spend).toEqual({
    totalUsd: 0.3252,
    estimatedUsd: 0.271,
    heldUsd: 0.271,
    byProvider: { openrouter: 0.3042, byteplus: 0.021 },
    byProduction: { prod_3: 0.0542 },
    count: 2,
    runs: 2,
    importedUsd: 5,
    shown: {
      byProvider: { openrouter: 0.32, byteplus: 0.03 },
      byProduction: { prod_3: 0.07 },
      loose: 0.28,
      spent: 0.07,
    },
  });
});

test("a run under a cent is shown as it is, and runs of one production round up together", () => {
  const shown = (...costs: number[]) =>
    spendOf(
      [],
      costs.map((costUsd, n) => line({ runId: `run_${n}`, costUsd, episode: 3 })),
      [third],
    ).shown.byProduction;
  expect(shown(0.003)).toEqual({ prod_3: 0.003 });
  expect(shown(0.003, 0.003, 0.003, 0.003)).toEqual({ prod_3: 0.02 });
});

test("the meter shows held takes as their cards do, and held runs beyond them", () => {
  const generations: readonly Take[] = [
    take({ estimateUsd: 0.2 }),
    take({ status: "submitting", estimateUsd: 0.011 }),
    take({ status: "running", estimateUsd: 0.011 }),
  ];
  const journal = [line({ task: "show (running)", estimateUsd: 0.3 })];
  const spend = spendOf(generations, journal);
  expect(shownSpend({ generations, spend })).toEqual({ totalUsd: 0.54, heldUsd: 0.34 });
});

test("a take whose members were lost from its file still counts", () => {
  const { links, references, params, ...bare } = take();
  expect(spendOf([bare as Take]).totalUsd).toBe(0.1);
});

test("a run that did not come back whole is told with what it counts, and whether the same came back since", () => {
  const lost = (runId: string, task: string, members: Partial<JournalEntry> = {}) => [
    line({ runId, task: `${task} (running)`, estimateUsd: 0.4, ...members }),
    line({ runId, task: `${task} (interrupted)`, estimateUsd: 0.4, ...members }),
  ];
  const ofEpisode = { productionId: "prod_3" };
  const journal = [
    ...lost("run_1", "rewrite", ofEpisode),
    line({ runId: "run_2", task: "rewrite", costUsd: 0.02, ...ofEpisode }),
    ...lost("run_3", "episode", { episode: 3 }),
    line({ runId: "run_4", task: "episode (refused)", episode: 3 }),
    line({ runId: "run_5", task: "recap (stopped)", costUsd: 0.01 }),
  ];
  const { lost: told, totalUsd } = spendOf([], journal, [third]);
  expect(told).toMatchObject([
    { task: "rewrite", usd: 0.4, production: "prod_3", isLast: false },
    { task: "episode", usd: 0.4, production: "prod_3", episode: 3, isLast: true },
  ]);
  expect(totalUsd).toBe(0.83);
});
