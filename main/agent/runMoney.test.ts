/*
 * Tests the two limits on a run's price: the provider account's balance, through `agentMoney`, and
 * the ceiling of an episode or film, through `episodeCeiling`. The first uses a desk on the mock
 * server, the second a hand-made state.
 */
import { expect, test } from "vitest";
import type { Production } from "../../shared/records.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { createBalances } from "./money/balances.ts";
import { agentMoney, episodeCeiling } from "./runMoney.ts";
import { agentPlan } from "./runPlan.ts";
import { openWritersDesk } from "./writer.fixture.ts";

const EPISODE = { task: "episode", n: 1 } as const;

test("a run is held back by a short balance, unless it is free", async () => {
  const { desk, mock } = await openWritersDesk();
  mock.accounts.openrouter.credits = 0.01;
  const { checkedAt } = await desk.connections.test("openrouter");
  const refused: string[] = [];
  const balances = {
    ...createBalances(desk),
    // Records the time of the reading that caused the refusal, to compare with `checkedAt` from
    // the connection test.
    readingRefused: (readAt: string) => void refused.push(readAt),
  };

  // The worst cost is set by hand: 0.2 against a balance of 0.01 falls short, while 0 passes on
  // the same balance.
  const plan = { ...agentPlan(desk, { task: EPISODE }), worst: 0.2 };
  const { short, ask } = agentMoney(balances, plan);
  expect(short).toMatchObject({ provider: "OpenRouter", left: 0.01, estimate: 0.2 });
  expect(ask).toBeNull();
  expect(refused).toEqual([checkedAt]);
  expect(agentMoney(balances, { ...plan, worst: 0 })).toEqual({ short: null, ask: null });
});

test.each([
  ["an episode", "series", "episode 3"],
  ["a film", "film", "the film"],
] as const)("%s stays below its ceiling", (_, format, name) => {
  const [episode] = series().productions() as [Production];
  const brief = { ...episode.brief, format, budgetUsd: 1 };
  const state = {
    productions: [{ ...episode, episode: 3, brief }],
    spend: { byProduction: { prod_one: 0.9 } },
  };
  const pays = (...prices: number[]) =>
    episodeCeiling(
      state,
      prices.map((usd) => ({ productionId: "prod_one", usd })),
    );
  // 0.9 spent plus 0.1 just reaches the ceiling of 1 and passes. Two asks of 0.1 for the same
  // production are added up to 1.1, and fail.
  expect(() => pays(0.1)).not.toThrow();
  expect(() => pays(0.1, 0.1)).toThrow(
    `This would take ${name} past its $1.00 ceiling: nothing was sent.`,
  );
});
