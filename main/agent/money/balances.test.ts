import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { ProviderId } from "../../../shared/records.ts";
import { agentJob } from "../../../shared/takes/jobs.ts";
import { take } from "../../store/commands/commands.fixture.ts";
import { openWritersDesk, type WritersDesk } from "../writer.fixture.ts";
import { type Balances, createBalances } from "./balances.ts";

let writers: WritersDesk;
let balances: Balances;
/** When OpenRouter's balance was read, and the time now. */
let readAt: number;
let time: number;
/** What ends each reading that was asked for. */
let readings: (() => void)[];

beforeEach(async () => {
  writers = await openWritersDesk();
  const { desk } = writers;
  readAt = Date.parse((await desk.connections.test("openrouter")).checkedAt ?? "");
  readings = [];
  const test = vi.fn(async () => {
    await new Promise<void>((end) => readings.push(end));
    return desk.connections.info("openrouter");
  });
  const connections = { ...desk.connections, test };
  balances = createBalances({ ...desk, connections, now: () => time });
  time = readAt;
});

describe("when the window comes back", () => {
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  const nothing = () => {};
  const credit = () => balances.creditOpened();
  const refused = () => balances.readingRefused(new Date(readAt).toISOString());

  test.each<[string, number, () => void, number | null]>([
    ["at once after 12 seconds", 12_000, nothing, 0],
    ["not after one", 1000, nothing, null],
    ["at once 3 seconds after it, with credit bought since", 3000, credit, 0],
    ["a second later with credit bought since", 1000, credit, 1000],
    ["a second later where it refused something", 1000, refused, 1000],
  ])("its balance is read %s", (_, since, happens, wait) => {
    time = readAt + 500;
    happens();
    time = readAt + since;
    balances.cameBack();
    if (wait) {
      vi.advanceTimersByTime(wait - 1);
      expect(readings).toHaveLength(0);
    }
    vi.advanceTimersByTime(wait ? 1 : 60_000);
    expect(readings).toHaveLength(wait === null ? 0 : 1);
  });

  test("a reading that is to come is dropped when the window goes again", () => {
    time = readAt + 1000;
    balances.creditOpened();
    balances.cameBack();
    balances.wentAway();
    vi.advanceTimersByTime(60_000);
    expect(readings).toHaveLength(0);
  });

  test("a balance that would not pay for a first picture is read soon", async () => {
    const { desk, mock } = writers;
    mock.accounts.openrouter.credits = 0.01;
    readAt = Date.parse((await desk.connections.test("openrouter")).checkedAt ?? "");
    time = readAt + 1000;
    balances.cameBack();
    vi.advanceTimersByTime(1000);
    expect(readings).toHaveLength(1);
  });
});

test.each<[ProviderId]>([["openrouter"], ["runware"]])(
  "a press that %s's balance refused has it read anew, for credit that came since",
  async (provider) => {
    const { desk } = writers;
    desk.vault.set(provider, "key", "pasted");
    const { checkedAt = "" } = await desk.connections.test(provider);
    const refusedAfter = (ms: number) => {
      time = Date.parse(checkedAt) + ms;
      balances.readingRefused(checkedAt);
    };
    refusedAfter(1000);
    expect(readings).toHaveLength(0);
    // Each take of a press is refused by itself.
    for (let take = 0; take < 3; take++) refusedAfter(5000);
    readings[0]?.();
    await expect.poll(() => writers.told.filter((name) => name === "pb:providers")).toHaveLength(1);
    expect(readings).toHaveLength(1);
  },
);

test("whatever ends during a reading, one more follows it, and no third", async () => {
  for (let ended = 0; ended < 4; ended++) balances.read("openrouter");
  expect(readings).toHaveLength(1);
  readings[0]?.();
  await expect.poll(() => readings).toHaveLength(2);
  readings[1]?.();
  await expect.poll(() => writers.told.filter((name) => name === "pb:providers")).toHaveLength(2);
  expect(readings).toHaveLength(2);

  balances.read("openrouter");
  expect(readings).toHaveLength(3);
  balances.read("runware");
  expect(readings, "without a key there is nothing to read").toHaveLength(3);
});

test("what the balance does not show yet is counted once", async () => {
  const { desk, store } = writers;
  const since = "2026-05-01T12:00:00.000Z";
  const [before, after] = ["2026-05-01T11:00:00.000Z", "2026-05-01T13:00:00.000Z"];
  const paid = { provider: "openrouter", costSource: "provider" } as const;

  const ended = take("gen_ended", { ...paid, costUsd: 0.1, finishedAt: after });
  desk.prepaidTakes.note(take("gen_ended", { status: "running", estimateUsd: 5 }));
  store.saveGeneration(ended);
  store.saveGeneration(take("gen_shown", { ...paid, costUsd: 7, finishedAt: before }));
  const run = { provider: "openrouter", model: "m", task: "episode", estimateUsd: 9 } as const;
  store.appendJournal({ ...run, runId: "run_one", at: before, costUsd: 7 });
  store.appendJournal({ ...run, runId: "run_two", at: after, costUsd: 0.02 });
  store.appendJournal({ ...run, runId: "run_three", at: after, reservation: true });
  const place = { root: store.root, folderId: "prj_harbour" };
  const job = { id: "run_three", place, startedAt: after, worstUsd: 0.003 };
  desk.jobs.startRun(agentJob({ ...run, ...job, task: "episode" }), new AbortController());
  expect(balances.holdsOn("openrouter", since)).toBe(0.123);

  // Once the folder is left, the last that was heard of its takes counts, but not what its records alone claim.
  const elsewhere = (known: string[]) => {
    const runner = { ...desk.runner, vouchesFor: (id: string) => known.includes(id) };
    return createBalances({ ...desk, runner, store: () => undefined });
  };
  expect(elsewhere(["gen_ended"]).holdsOn("openrouter", since)).toBe(5.003);
  expect(elsewhere([]).holdsOn("openrouter", since)).toBe(0.003);
});
