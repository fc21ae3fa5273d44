/*
 * Checks what a quote answers for one image request: a plain price, a block with its reason, or a
 * question about spending. Before each test a new desk is opened on a folder without a budget, and
 * the request is rebuilt with one reference that is in the folder. The helper makes the balances
 * and the quote anew at each call, so a test changes accounts, settings or files first and quotes
 * afterwards.
 */
import { beforeEach, expect, test } from "vitest";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { series } from "../../store/commands/commands.fixture.ts";
import { PROJECT_FILE } from "../../store/paths.ts";
import type { Desk } from "../desk.ts";
import { openWritersDesk, type WritersDesk } from "../writer.fixture.ts";
import { type Balances, createBalances } from "./balances.ts";
import { createTakeQuote } from "./takeQuote.ts";

let writers: WritersDesk;
let request: TakeRequest;

beforeEach(async () => {
  const folder = series();
  // Without this the folder would keep its budget, and the last test could not see the spending
  // question come and then go once a budget of 5 is saved.
  const { budgetUsd: _, ...unlimited } = folder.file();
  folder.put(PROJECT_FILE, unlimited);
  writers = await openWritersDesk(folder);
  const { desk, store } = writers;
  store.writeMedia("lab", "quay.png", Buffer.from("a picture"));
  store.declareLikeness(["media/lab/quay.png"], false);
  request = {
    kind: "image",
    modelKey:
      desk
        .catalog()
        .get()
        .image.find(({ provider }) => provider === "openrouter")?.key ?? "",
    prompt: "A quay at night",
    presets: {},
    params: {},
    references: [{ path: "media/lab/quay.png", role: "reference" }],
  };
});

function quoted(members: Partial<TakeRequest> = {}, desk: Partial<Desk> = {}) {
  const whole = { ...writers.desk, ...desk };
  const balances: Balances = createBalances(whole);
  const refused: string[] = [];
  // Stands in for the balances' own function and keeps the time of each reading that it is handed,
  // so a test can compare it with the time of the connection test.
  const readingRefused = (readAt: string) => void refused.push(readAt);
  const quote = createTakeQuote(whole, { ...balances, readingRefused });
  return { refused, ...quote({ ...request, ...members }) };
}

test("a take that its account pays for may go", async () => {
  await writers.desk.connections.test("openrouter");
  const quote = quoted();
  expect(quote.usd).toBeGreaterThan(0);
  expect(quote).not.toHaveProperty("blocked");
  expect(quote).not.toHaveProperty("ask");
});

test("a reference that left the folder is told before all else, but for a path that leads out of it", () => {
  const gone = { path: "media/lab/gone.png", role: "reference" } as const;
  const out = { path: "../gone.png", role: "reference" } as const;
  // The empty prompt alone would give "describe_shot", as the next test shows, so this proves that
  // the missing reference wins. Positions count from 1: the second of two references gives [2] of
  // 2.
  expect(quoted({ prompt: "", references: [...request.references, gone] })).toMatchObject({
    blocked: "A reference image is no longer in the folder: nothing is sent without it.",
    reason: { code: "missing_reference", paths: [gone.path], positions: [2], total: 2 },
  });
  expect(quoted({ references: [out] }).reason?.code).toBe("reference_path");
});

test("a balance that is short is told in words, and remembered", async () => {
  const { desk, mock } = writers;
  mock.accounts.openrouter.credits = 0.001;
  const { checkedAt } = await desk.connections.test("openrouter");
  const short = quoted();
  expect(short.blocked).toMatch(/^OpenRouter has <\$0\.01 left/);
  expect(short.reason?.code).toBe("balance_short");
  expect(short.refused).toEqual([checkedAt]);

  const settings = () => ({ ...desk.settings(), hideAccount: true });
  expect(quoted({}, { settings }).blocked).toMatch(/^What is left on OpenRouter is not enough/);
  // The balance is still short here, but an estimate that is already blocked is not compared with
  // it.
  expect(quoted({ prompt: "" }).reason?.code, "an earlier reason stands").toBe("describe_shot");
});

test("before it spends what nobody read, a folder is asked for a budget", () => {
  const spendingAnswered = () => false;
  expect(quoted({}, { spendingAnswered }).ask).toEqual({
    provider: "OpenRouter",
    why: "incomplete",
  });
  writers.store.saveFile({ budgetUsd: 5 });
  expect(quoted({}, { spendingAnswered })).not.toHaveProperty("ask");
});
