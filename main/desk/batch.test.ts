/*
 * Presses batches of takes at a desk with a mocked provider, and checks what is sent, refused and
 * written. Two kinds of refusal run through the tests: a thrown sentence, after which no take of
 * that press is written, and a refusal in a single slot, which leaves the other slots to go on. A
 * new desk is opened before each test and the price of one picture worked out, and many budgets
 * and balances are set as multiples of it. Takes run on after a press is answered, so several
 * tests end by waiting for the jobs to empty.
 */
import { renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { upToCents } from "../../shared/money.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { shownSpend } from "../../shared/takes/spend.ts";
import type { Desk } from "../agent/desk.ts";
import { openWritersDesk, type WritersDesk } from "../agent/writer.fixture.ts";
import { createWriter } from "../agent/writer.ts";
import { series, take } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { diskFull } from "../store/recordFiles.ts";
import { amountText, spentText } from "../strings/amounts.ts";
import { tm } from "../strings/lookup.ts";
import { createBatch, type SendBatch } from "./batch.ts";
import { startDesk, tempFolder } from "./desk.fixture.ts";

let writers: WritersDesk;
let picture: TakeRequest;
let price: number;

/** How many takes there were at each push to the window. */
let told: number[];

const batchOf = (changes: Partial<Desk> = {}): SendBatch => {
  const desk = { ...writers.desk, ...changes };
  return createBatch({
    desk,
    folder: {
      required: () => writers.store,
      push() {
        told.push(written());
        return null;
      },
    },
    writer: createWriter(desk),
  });
};

beforeEach(async () => {
  told = [];
  writers = await openWritersDesk();
  const { desk } = writers;
  await desk.connections.test("openrouter");
  const model = desk
    .catalog()
    .get()
    .image.find(({ provider }) => provider === "openrouter");
  picture = {
    kind: "image",
    modelKey: model?.key ?? "",
    prompt: "A quay at night",
    presets: {},
    params: {},
    references: [],
    links: { productionId: "prod_one", shotId: "shot_a", role: "picture" },
  };
  // Without an estimate this is NaN, which spoils each sum made from it instead of passing for a
  // free take.
  price = desk.runner.estimate(picture).usd ?? Number.NaN;
});

const quays = (count: number, members: Partial<TakeRequest> = {}): TakeRequest[] =>
  Array.from({ length: count }, (_, i) => ({ ...picture, prompt: `Quay ${i + 1}`, ...members }));

const written = () => writers.store.state().generations.length;

test("takes go in order, and one that fails by itself holds back no other", async () => {
  const { runner, jobs, locks } = writers.desk;
  const { root } = writers.store;
  const generate: typeof runner.generate = (request) => {
    // Only the second take fails, inside the runner, so its error has to end up in its slot while
    // the third still goes.
    if (request.prompt === "Quay 2") throw diskFull();
    return runner.generate(request);
  };
  const sendBatch = batchOf({ runner: { ...runner, generate } });
  expect(sendBatch(quays(3), [price, price, price]).slots).toMatchObject([
    { modelKey: picture.modelKey, take: { prompt: "Quay 1" } },
    { refused: expect.stringMatching(/^The disk is full, so nothing was sent/) },
    { take: { prompt: "Quay 3" } },
  ]);
  // One push in all, made when the takes of the press were already stored.
  expect(told, "before the press is answered").toEqual([written()]);
  // Letting go has no effect yet: the desk keeps its hold on the folder while takes run.
  locks.release(root);
  expect(locks.ours(root), "while takes are under way").toBe(true);
  await expect.poll(jobs.takes).toEqual([]);
});

describe("a batch that can't go whole is refused in one sentence, and nothing of it goes", () => {
  const nothing = () => {};
  const quay = { path: "media/lab/gone.png", role: "reference" } as const;

  test.each<[string, () => unknown, Partial<TakeRequest>, RegExp]>([
    [
      "a reference is gone",
      nothing,
      { references: [quay] },
      /cannot go as asked\. A reference is no longer in the folder/,
    ],
    ["the model is gone", nothing, { modelKey: "openrouter:gone" }, /openrouter:gone cannot go/],
    [
      "the designs are not checked",
      () => {
        const { show } = writers.store.file();
        if (show) writers.store.saveFile({ show: { ...show, look: "media/lab/new.png" } });
      },
      {},
      /^Check that the look, the cast and the places are your own/,
    ],
    [
      "the episode has a ceiling",
      () => {
        const episode = writers.store.production("prod_one");
        if (!episode) return;
        // With 1.5 prices left, the first take would fit and the second would not, so a check of
        // each take by itself would let this pass.
        const { prod_one: spent = 0 } = writers.store.state().spend.byProduction;
        const brief = { ...episode.brief, budgetUsd: spent + price * 1.5 };
        writers.store.saveProduction({ ...episode, brief });
      },
      {},
      /^This would take episode 1 past its /,
    ],
    [
      "the folder has a budget",
      () => writers.store.saveFile({ budgetUsd: writers.store.state().spend.totalUsd + price }),
      {},
      /^These 2 takes .* would pass your/,
    ],
    [
      "not even one of them fits the budget",
      () => writers.store.saveFile({ budgetUsd: writers.store.state().spend.totalUsd }),
      {},
      /^These 2 takes .* would pass your/,
    ],
    [
      "the account pays for one of them",
      () => {
        // The desk knows the balance from its last test of the connection, so it has to test again
        // to see the new one.
        writers.mock.accounts.openrouter.credits = price * 1.5;
        return writers.desk.connections.test("openrouter");
      },
      {},
      /^OpenRouter has .* not enough for these 2 takes/,
    ],
  ])("%s", async (_, happens, members, words) => {
    await happens();
    const before = written();
    expect(() => batchOf()(quays(2, members), [1, 1])).toThrow(words);
    expect(written()).toBe(before);
  });

  test("a price is higher than the one shown", () => {
    // The first price matches and the second is shown as 0: one line that costs more refuses both.
    expect(() => batchOf()(quays(2), [price, 0])).toThrow(/more than its line showed/);
  });
});

test("while a picture finds no room in the folder, no other is paid for", async () => {
  const { store, desk } = writers;
  const room = vi.spyOn(store, "hasRoom").mockReturnValue(false);
  const full = vi.spyOn(store, "writeMedia").mockImplementation(() => {
    throw diskFull();
  });
  const press = () => batchOf()(quays(1), [price]).slots;
  expect(press()).toMatchObject([{ take: {} }]);
  // The first press goes through although the folder is full already. It is the picture now
  // waiting for room that stops the next one, so the test waits until the runner lists it.
  await expect.poll(() => desk.runner.withoutRoom(store)).toHaveLength(1);
  const before = written();
  expect(press).toThrow(tm("errors.diskFull"));
  expect(written()).toBe(before);

  // The first one may come only later, as where its provider is away.
  room.mockRestore();
  full.mockRestore();
  expect(press()).toMatchObject([{ take: {} }]);
  await expect.poll(desk.jobs.takes).toEqual([]);
});

test("nothing is written to a folder that another desk took", () => {
  const { desk, store } = writers;
  // With no takes under way the release takes hold at once, and the desk no longer owns the
  // folder. The refusal lands in each slot here instead of being thrown.
  desk.locks.release(store.root);
  const before = written();
  const { slots } = batchOf()(quays(2), [price, price]);
  const refused = tm("errors.folderInUse");
  expect(slots).toMatchObject([{ refused }, { refused }]);
  expect(written()).toBe(before);
});

test("a budget is told with the spending that the window shows", () => {
  const { store } = writers;
  for (const id of ["gen_a", "gen_b"])
    store.saveGeneration(take(id, { costUsd: 0.012, costSource: "provider" }));
  const { totalUsd } = store.state().spend;
  const spent = spentText(shownSpend(store.state()).totalUsd);
  // The two totals must differ as text, or the checks below could not tell which of them the
  // message shows.
  expect(spent).not.toBe(spentText(totalUsd));
  const pressWith = (budgetUsd: number) => () => {
    store.saveFile({ budgetUsd });
    batchOf()(quays(1), [price]);
  };
  const budget = amountText(totalUsd);
  // A budget equal to the real total is used up but not passed, so the message speaks of this
  // take. At 0.01 the spending is over already, and another sentence says so.
  expect(pressWith(totalUsd)).toThrow(/^This take \(up to /);
  expect(pressWith(totalUsd)).toThrow(`would pass your ${budget} budget: ${spent} spent so far`);
  expect(pressWith(0.01)).toThrow(`Over your budget: ${spent} of $0.01 used.`);
});

test("an account that can't pay for one take is told once, with the price of the whole press", async () => {
  const { mock, desk } = writers;
  // Half a price covers not even one take, and the message still gives the sum for the press:
  // three prices added first, then rounded to cents once.
  mock.accounts.openrouter.credits = price / 2;
  await desk.connections.test("openrouter");
  const press = (count: number) => () => batchOf()(quays(count), Array(count).fill(price));
  const sum = amountText(upToCents(3 * price));
  expect(press(3)).toThrow(/^OpenRouter has /);
  expect(press(3)).toThrow(`not enough for these 3 takes (up to ${sum}). Nothing was sent:`);
  expect(press(1)).toThrow(/^OpenRouter has .* not enough for this \(up to /);
});

test("a second press does not count on the money of the first", async () => {
  const { mock, desk } = writers;
  mock.accounts.openrouter.credits = price * 3;
  await desk.connections.test("openrouter");
  const sendBatch = batchOf();
  expect(sendBatch(quays(2), [price, price]).slots).toHaveLength(2);
  // Of three prices, the first press takes two and leaves one. No new test of the connection
  // happens in between, so the desk itself has to count what it has promised.
  expect(() => sendBatch(quays(2), [price, price])).toThrow(/not enough for these 2 takes/);
  await expect.poll(desk.jobs.takes).toEqual([]);
});

test("a press in a folder that no longer reads, or is no longer there, says so", async () => {
  const root = join(tempFolder(), "Rain");
  writeFolder(root, series());
  const { call } = await startDesk();
  await call("openProject", root);
  const press = () => call("generateMany", quays(1), [1]);
  // A lone brace is no complete JSON, so the folder is there but can't be read. The rename then
  // takes the folder away from the open desk, and the message changes.
  writeFileSync(join(root, "mivo.json"), "{");
  await expect(press()).rejects.toThrow(/^mivo\.json cannot be read/);
  renameSync(root, `${root} 2`);
  await expect(press()).rejects.toThrow(/no longer in its place/);
});
