/*
 * Checks that an order which may not run is turned down before anything leaves the desk or stays
 * in the folder. Each row of a table changes one or more of the folder, the desk, the order or
 * what happens after the price was shown, and gives words that the error must contain. The shared
 * body starts from a good order, applies the row and looks for text requests, journal lines,
 * drafts, news and jobs, expecting none. The last test presses two runs at once on a budget that
 * holds one.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { WATCH_MODEL } from "../../shared/crews/crews.ts";
import type { Production, ProjectFile } from "../../shared/records.ts";
import type { Patch } from "../../shared/values.ts";
import { type Folder, series } from "../store/commands/commands.fixture.ts";
import { PROJECT_FILE, productionFile } from "../store/paths.ts";
import { diskFull } from "../store/recordFiles.ts";
import type { Desk } from "./desk.ts";
import { createBalances } from "./money/balances.ts";
import { quoteWriting } from "./quotes.ts";
import { createRun } from "./run.ts";
import type { RunOrder } from "./runChecks.ts";
import type { PreparedCheck } from "./types.ts";
import { openWritersDesk, type WritersDesk } from "./writer.fixture.ts";

const TASK = { task: "episode", n: 2 } as const;
/**
 * Names a production that exists, so unlike a new episode it can be held to that production's own
 * ceiling.
 */
const RECAP = { task: "recap", productionId: "prod_one" } as const;

const image = { type: "image", mediaType: "image/jpeg", data: "" } as const;
/**
 * Without paths it is still a prepared check, so the rows that use it are refused for something
 * else: the wrong task, the wrong model or a spoiled likeness.json.
 */
const designs = (...paths: string[]): PreparedCheck => ({
  task: "originality",
  sources: paths.map((path) => ({ path, role: "reference" })),
  images: [{ key: "look", kind: "look", name: "", image }],
  of: "0",
});
/**
 * Spread over the quoted order, an undefined basis replaces the quoted one, as a spread copies
 * undefined members too.
 */
const check = (prepared?: PreparedCheck): Partial<RunOrder> => ({
  task: { task: "originality" },
  modelKey: WATCH_MODEL,
  basis: undefined,
  usd: 1,
  prepared,
});

interface Refusal {
  folder?: Folder;
  /** What changed since the price was shown. */
  since?(writers: WritersDesk): unknown;
  /**
   * Laid over the desk after since has run; the quote was made with the desk as it was.
   */
  desk?(desk: Desk, writers: WritersDesk): Partial<Desk>;
  order?: Partial<RunOrder>;
}

/**
 * A member given as undefined takes away the fixture's value, which is how one row gets a folder
 * without a budget.
 */
const withFile = (members: Patch<ProjectFile>): Folder => {
  const folder = series();
  folder.put(PROJECT_FILE, { ...folder.file(), ...members });
  return folder;
};

const withCeiling = (): Folder => {
  const folder = series();
  const [episode] = folder.productions() as [Production];
  const brief = { ...episode.brief, budgetUsd: 0.31 };
  folder.put(productionFile(episode.id), { ...episode, brief });
  return folder;
};

/**
 * A lone brace is not JSON. It is written after the quote, so the price still comes from a
 * readable folder.
 */
const spoil = (file: string) => (writers: WritersDesk) =>
  writeFileSync(join(writers.store.root, file), "{");

test.each<[words: string, refusal: Refusal]>([
  ["Open a Mivo folder first.", { desk: () => ({ store: () => undefined }) }],
  ["Connect OpenRouter to write", { since: ({ desk }) => desk.vault.remove("openrouter") }],
  ["before checking they are your own", { order: check() }],
  [
    "choose readable clips",
    { order: { ...check(designs()), task: { task: "watch", productionId: "prod_one" } } },
  ],
  [
    "before checking they are your own",
    { order: { ...check(designs()), modelKey: "openrouter:a/b" } },
  ],
  ["Unknown production.", { order: { task: { ...RECAP, productionId: "prod_gone" } } }],
  [
    "asked for another folder than the one open",
    {
      // The folder is left while the prices are being read, so the one open after that wait is not
      // the one the order was made for.
      desk: ({ catalog }, { folder }) => ({
        catalog: () => ({ ...catalog(), readPrices: async () => folder.leave() }),
      }),
    },
  ],
  [
    "Another Mivo is writing to this folder",
    { since: ({ desk, store }) => desk.locks.release(store.root) },
  ],
  [
    "Choose an OpenRouter text model",
    { folder: series({ models: { text: "anthropic:claude-sonnet-5-5" } }) },
  ],
  ["another writer or another crew", { order: { modelKey: "openrouter:openai/gpt-6.1-sol" } }],
  ["another writer or another crew", { order: { basis: "openrouter:a/b·0" } }],
  ["sample_read_only", { desk: () => ({ judge: () => "sample_read_only" }) }],
  [
    "This task does not fit",
    { order: { task: { ...RECAP, task: "rewrite", note: "x".repeat(4e6) } } },
  ],
  [
    "publishes no readable price",
    { folder: series({ models: { text: "openrouter:nobody/nothing" } }) },
  ],
  ["This run is up to $", { order: { usd: 0.01 } }],
  ["This run is up to $", { order: { usd: -1 } }],
  ["journal.jsonl cannot be read. It may hold spending", { since: spoil("journal.jsonl") }],
  ["Over your budget: $0.30 of $0.20 used", { folder: withFile({ budgetUsd: 0.2 }) }],
  ["would pass your $0.31 budget: $0.30 spent so far", { folder: withFile({ budgetUsd: 0.31 }) }],
  [
    "What is left on OpenRouter is not enough for this",
    {
      async since({ desk, mock }) {
        mock.accounts.openrouter.credits = 0.01;
        // The desk has to ask again before it knows of the lowered credit.
        await desk.connections.test("openrouter");
      },
      // Hiding the account from view does not lift the check of its balance.
      desk: ({ settings }) => ({ settings: () => ({ ...settings(), hideAccount: true }) }),
    },
  ],
  [
    "Choose a budget for this folder",
    { folder: withFile({ budgetUsd: undefined }), desk: () => ({ spendingAnswered: () => false }) },
  ],
  ["likeness.json cannot be read", { order: check(designs()), since: spoil("likeness.json") }],
  ["past its $0.31 ceiling", { folder: withCeiling(), order: { task: RECAP } }],
  [
    "The answer’s draft could not be written",
    { since: ({ store }) => writeFileSync(join(store.root, "drafts"), "") },
  ],
  [
    "The disk is full, so nothing was sent",
    {
      // The reservation fails when the draft has already begun, so finding no drafts below shows
      // that it was dropped.
      since: ({ store }) =>
        vi.spyOn(store, "appendJournal").mockImplementation(() => {
          throw diskFull();
        }),
    },
  ],
])("a run is refused, and nothing sent, written or reserved: %s", async (words, refusal) => {
  const { folder = series(), since, desk: changes, order } = refusal;
  const writers = await openWritersDesk(folder);
  const { mock, store, news } = writers;
  // Quoted before since runs, as a price is seen before the button is pressed.
  const { usd, model: modelKey, basis } = await quoteWriting(writers.desk, TASK);
  const ready = { task: TASK, modelKey, usd: usd ?? 1, basis, ...order };
  await since?.(writers);
  const desk = { ...writers.desk, ...changes?.(writers.desk, writers) };

  await expect(createRun(desk, createBalances(desk))(ready)).rejects.toThrow(words);
  // Only text requests count, as other calls, such as a test of the connection, may have reached
  // the mock.
  expect(mock.requests.filter(({ operation }) => operation === "text")).toEqual([]);
  expect([store.journal(), store.drafts(), news]).toEqual([[], [], []]);
  expect(desk.jobs.agentIds()).toEqual([]);
});

test("of two runs that are pressed together, the second is held to what the first one reserved", async () => {
  const writers = await openWritersDesk();
  const { desk, mock, store } = writers;
  const { usd, model: modelKey, basis } = await quoteWriting(desk, TASK);
  // Room for one and a half runs: the first reserves one, and the half that is left can't hold the
  // second.
  store.saveFile({ budgetUsd: store.state().spend.totalUsd + 1.5 * (usd ?? 0) });
  const run = createRun(desk, createBalances(desk));
  const order = { task: TASK, modelKey, usd: usd ?? 0, basis };
  const ends = await Promise.allSettled([run(order), run({ ...order, task: { ...TASK, n: 3 } })]);
  // Sorted, because it does not matter which of the two was refused.
  expect(ends.map(({ status }) => status).sort()).toEqual(["fulfilled", "rejected"]);
  expect(mock.work).toHaveLength(1);
});
