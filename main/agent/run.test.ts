/*
 * Writes episodes against a mock service and checks what each way of ending leaves behind: two
 * journal lines, a draft or none, the last news and what the caller hears. A table of endings is
 * crossed with a list of wires, so that each ending is tried over each provider. Both go through
 * one helper that quotes, checks and starts a run, then hands back its end as a promise, so that a
 * test can act while the answer still streams. The tests after the table cover waiting for held
 * credit, quitting with a whole answer, undoing a rewrite and a bill above the reservation.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { describe, expect, test, vi } from "vitest";
import type { Mock } from "../../mock/server.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import type { ProviderId } from "../../shared/records.ts";
import type { AgentEvent } from "../../shared/writer/events.ts";
import { event, STALL, scriptedService } from "../providers/text/scripted.fixture.ts";
import { diskFull } from "../store/recordFiles.ts";
import { restoreRescued } from "./answersWaiting.ts";
import { landKeptDraft } from "./landing.ts";
import { createBalances } from "./money/balances.ts";
import { quoteWriting } from "./quotes.ts";
import { createRun, runChecked } from "./run.ts";
import { beforeReading, checkRun } from "./runChecks.ts";
import { openWritersDesk, type WritersDesk } from "./writer.fixture.ts";

/**
 * The literal types let a row pass as a run's target. Rows are also picked by index further down,
 * 0 for OpenRouter and 3 for Ollama, so a new one belongs at the end.
 */
const WIRES = [
  { provider: "openrouter", model: "anthropic/claude-sonnet-5.5" },
  { provider: "openai", model: "gpt-6.1-sol" },
  { provider: "anthropic", model: "claude-sonnet-5-5" },
  { provider: "ollama", model: "qwen3:8b" },
] as const satisfies { provider: ProviderId; model: string }[];
type Wire = (typeof WIRES)[number];

/**
 * The fixture's show holds one production, so a second episode that lands makes two, and any
 * failure leaves one.
 */
const TASK = { task: "episode", n: 2 } as const;
const shot = { description: "Fog.", camera: "", seconds: 4, characters: [] };
/**
 * A complete episode as an answer. Sent with a cap it shows that even an answer that parses is
 * turned down once it has reached its length limit.
 */
const readable = JSON.stringify({ n: 2, title: "Two", logline: "On.", shots: [shot] });

/**
 * What is left out is expected too: without a draft the folder must keep none, and without fails
 * the run must resolve.
 */
interface End {
  /**
   * Left out, the mock gives its own answer, which lands unless meanwhile gets in the way.
   */
  turn?: Parameters<Mock["script"]>[2];
  /** What happens once the first words have arrived. */
  meanwhile?(writers: WritersDesk): void;
  /** The task that the journal names, and what it counts where the service reports no cost. */
  line: [task: string, counts: "worst" | "tokens" | "nothing"];
  /** What the folder keeps of the answer. */
  draft?: string;
  /** What the window hears last. */
  event: object;
  /** What the caller hears, where nothing landed. */
  fails?: string;
}

/**
 * The second word of line follows how far the request got. An answer that broke off counts at its
 * worst, since its bill is unknown; one that arrived counts by its tokens, even if it could not be
 * used; a refused request counts as 0.
 */
const ENDS: Record<string, End> = {
  "it lands": { line: ["episode", "tokens"], draft: "landed, settled", event: { type: "done" } },
  "the desk quits": {
    turn: { ends: "stall" },
    // The scripted stall leaves the answer unfinished, so it is this abort that ends the run.
    meanwhile: ({ desk }) => desk.jobs.stopAll(),
    line: ["episode (stopped)", "worst"],
    draft: "stopped",
    event: { type: "error", error: "Stopped.", stopped: true, draft: "stopped" },
    fails: "Stopped.",
  },
  "the connection drops within it": {
    turn: { ends: "cut" },
    line: ["episode (interrupted)", "worst"],
    draft: "cut",
    event: { type: "error", stopped: false, draft: "cut" },
    fails: "the connection dropped during the answer",
  },
  "the connection drops before it": {
    turn: { ends: "reset-after" },
    line: ["episode (interrupted)", "worst"],
    event: { type: "error", stopped: false },
    fails: "the answer was lost",
  },
  "the service refuses": {
    turn: { status: 402, body: { error: { message: "no credit" } } },
    line: ["episode (refused)", "nothing"],
    event: { type: "error", stopped: false },
    fails: "no credit",
  },
  "it is all thinking": {
    turn: { capped: true },
    line: ["episode", "tokens"],
    event: { type: "error", thoughtOnly: { costUsd: expect.any(Number) } },
    fails: "unreadable",
  },
  "it is refused": {
    turn: { refuses: true },
    line: ["episode", "tokens"],
    event: { type: "error", error: expect.stringContaining("refused to answer") },
    fails: "unreadable",
  },
  "it can't be read": {
    turn: { text: '{"n":2,"title":"Two","logline":"On.","shots":"many"}' },
    line: ["episode", "tokens"],
    draft: "unreadable",
    event: {
      type: "error",
      draft: "unreadable",
      error: expect.stringMatching(/Mivo could not read this answer.* stopped at “shots”\.$/),
    },
    fails: "shots",
  },
  "it is too long": {
    turn: { text: readable, capped: true },
    line: ["episode", "tokens"],
    draft: "unreadable",
    event: { type: "error", error: expect.stringContaining("reached its length limit") },
    fails: "unreadable",
  },
  "the disk is full": {
    // Saves still work while the draft is streaming and fail for any later status. The folder is
    // therefore left with a draft marked streaming, and the finished answer may not be applied.
    meanwhile({ store }) {
      const save = store.saveDraft.bind(store);
      vi.spyOn(store, "saveDraft").mockImplementation((draft) => {
        if (draft.status !== "streaming") throw new Error("no space left");
        save(draft);
      });
    },
    line: ["episode", "tokens"],
    draft: "streaming",
    event: { type: "error", error: expect.stringContaining("or its disk is full") },
    fails: "the show’s folder could not take it",
  },
  "its draft is the last that the disk has room for": {
    // Only applying fails here. The draft has already landed on disk, so the words are the same as
    // for a folder that could not take the answer: it waits.
    meanwhile: ({ desk }) =>
      void vi.spyOn(desk.applier, "applyMain").mockImplementation(() => {
        throw diskFull();
      }),
    line: ["episode", "tokens"],
    draft: "landed",
    event: { type: "error", error: expect.stringContaining("or its disk is full") },
    fails: "the show’s folder could not take it",
  },
  "the show refuses it": {
    // A production file that is no longer JSON makes the show refuse the change after the draft
    // has landed, and the reason is passed on as it is.
    meanwhile: ({ store }) => writeFileSync(join(store.root, "productions", "prod_x.json"), "{"),
    line: ["episode", "tokens"],
    draft: "landed",
    event: { type: "error", error: expect.stringContaining("prod_x.json cannot be read") },
    fails: "prod_x.json cannot be read",
  },
};

/** An episode written over that wire, whatever the show's own writer is. */
async function written(
  writers: WritersDesk,
  { provider, model }: Wire,
  { meanwhile }: Pick<End, "meanwhile">,
  access = provider === "ollama" ? `${writers.mock.origin}/ollama` : "key",
) {
  const { desk, store, news } = writers;
  const balances = createBalances(desk);
  const { usd, model: modelKey, basis } = await quoteWriting(desk, TASK);
  const order = { task: TASK, modelKey, usd: usd ?? Number.NaN, basis };
  const checked = checkRun(desk, balances, await beforeReading(desk, order), order);
  // The hook sits on send, so meanwhile runs inside the stream's own token callback, before the
  // next piece is handled. A token's at is the length of the text before it, so 0 marks the first
  // words.
  const heard: typeof desk = {
    ...desk,
    send(channel, payload) {
      desk.send(channel, payload);
      const last = news.at(-1);
      if (last?.type === "token" && last.at === 0) meanwhile?.(writers);
    },
  };
  // Only target and access are replaced. Price, tokens and worst stay those checked for the show's
  // own writer, so a run over Ollama has a reservation in dollars here as well.
  const run = runChecked(heard, balances, order, {
    ...checked,
    target: { provider, model },
    access,
  });
  // Both ends become plain values, so a rejection is handled even before a test awaits it. The
  // promise is wrapped in an object because an async function that returned it bare would wait for
  // the run to end.
  return { worst: checked.worst, store, ended: run.then(() => undefined, String) };
}

describe.each(WIRES)("over $provider", (wire) => {
  test.each(Object.entries(ENDS))("an answer ends: %s", async (_, end) => {
    const writers = await openWritersDesk();
    const { desk, mock, store, news } = writers;
    if (end.turn) mock.script(wire.provider, "text", end.turn);
    const { ended, worst } = await written(writers, wire, end);
    if (end.fails === undefined) expect(await ended).toBeUndefined();
    else expect(await ended).toContain(end.fails);

    // The reservation and one outcome are all that a run may write; more catches a third line.
    const [reservation, outcome, ...more] = store.journal();
    expect(more).toEqual([]);
    expect(reservation).toMatchObject({ task: "episode (running)", estimateUsd: worst });
    const [task, counts] = end.line;
    const work = mock.work.filter(({ operation }) => operation === "text");
    // Of these wires only OpenRouter reports a cost in dollars. OpenAI and Anthropic give token
    // counts that price below the worst, while over Ollama the estimate stays at the worst even
    // for an answer that arrived.
    const reports = counts === "tokens" && wire.provider === "openrouter";
    const counted = counts === "tokens" && wire.provider !== "ollama";
    expect(outcome).toMatchObject({ runId: reservation?.runId, task, episode: 2 });
    expect(outcome?.costUsd).toBe(reports ? work[0]?.costUsd : undefined);
    if (counts === "nothing") expect(outcome?.estimateUsd).toBe(0);
    else if (counted) expect(outcome?.estimateUsd).toBeLessThan(worst);
    else expect(outcome?.estimateUsd).toBe(worst);
    expect(work).toHaveLength(counts === "nothing" ? 0 : 1);
    const capped = { provider: { max_price: expect.any(Object) } };
    // A refused request is no work to the mock but is still a request. The array must match in
    // length too, so this also shows that a plain 402 is not tried again.
    const asked = mock.requests.filter(({ operation }) => operation === "text");
    if (wire.provider === "openrouter") expect(asked).toMatchObject([{ body: capped }]);

    const draft = store.draft(reservation?.runId ?? "");
    // In the table "landed" alone means that the answer is on disk but not in the show; "landed,
    // settled" means that it is in both.
    const kept = draft && `${draft.status}${draft.settled ? ", settled" : ""}`;
    expect(kept ?? undefined).toBe(end.draft);
    expect(store.state().productions).toHaveLength(end.fails === undefined ? 2 : 1);
    const { runId } = news.at(-1) as AgentEvent;
    expect(news.at(-1)).toMatchObject({ ...end.event, runId: reservation?.runId });
    expect(news.every((one) => one.runId === runId)).toBe(true);
    expect(desk.jobs.runs()).toEqual({ paid: 0, free: 0 });
  });
});

/**
 * Unlike the plain 402 in the table, this one names the in-flight budget as its source, and the
 * run waits out Retry-After and asks again instead of failing.
 */
const held = (seconds: string) => ({
  status: 402,
  headers: { "Retry-After": seconds },
  body: { error: { metadata: { limit_source: "openrouter_in_flight_budget" } } },
});

test("a run goes again once running requests no longer hold the credit, and costs nothing until then", async () => {
  const writers = await openWritersDesk();
  const { desk, mock, store } = writers;
  mock.script("openrouter", "text", held("0"));
  const late = await written(writers, WIRES[0], {});
  expect(await late.ended).toBeUndefined();
  expect(mock.work).toHaveLength(1);

  // A minute outlasts the test, so the stop has to break the wait itself.
  mock.script("openrouter", "text", held("60"));
  const asked = mock.requests.length;
  const stopped = await written(writers, WIRES[0], {});
  // Stopping before the request is out would test something else, so the mock must have seen it
  // first; the 100 ms then leave time for the 402 to be read and the wait to begin.
  await expect.poll(() => mock.requests.length).toBeGreaterThan(asked);
  setTimeout(() => desk.jobs.stopAll(), 100);
  expect(await stopped.ended).toContain("Stopped.");
  expect(store.journal().at(-1)).toMatchObject({ task: "episode (stopped)", estimateUsd: 0 });
  expect(mock.work).toHaveLength(1);
});

test("an answer that is whole as the desk quits waits to be landed when its folder is opened again", async () => {
  const writers = await openWritersDesk();
  const { desk, store } = writers;
  const service = await scriptedService();
  const chunk = { delta: { content: readable }, finish_reason: "stop" };
  // The text is complete and has its finish reason, but the connection stays open, so the stream
  // has not ended when the desk quits.
  service.pieces = [event({ choices: [chunk] }), STALL];
  // Without the lock the draft may no longer write to the folder, and the answer goes to the
  // desk's rescue instead. The run then fails, yet its journal line is that of an answer that
  // arrived.
  const meanwhile = () => {
    desk.locks.releaseAll();
    desk.jobs.stopAll();
  };
  const { ended } = await written(writers, WIRES[3], { meanwhile }, service.base);
  expect(await ended).toContain("could not take it");
  expect(store.journal().at(-1)?.task).toBe("episode");

  // The lock has to be held again before the rescued answer can go back into the folder, from
  // where it lands without another call of a model.
  desk.locks.acquire(store.root);
  expect(restoreRescued(store, desk.rescue, [])).toBe(1);
  const [draft] = store.drafts();
  if (!draft) throw new Error("The answer is lost.");
  landKeptDraft(desk, store, draft, TASK);
  expect(store.state().productions).toHaveLength(2);
});

test("how to undo a rewrite is told with its end, and a written episode is never undone as a whole", async () => {
  const { desk, store, news } = await openWritersDesk();
  const run = createRun(desk, createBalances(desk));
  const written = store.production("prod_one")?.sequences;
  for (const task of [{ task: "rewrite", productionId: "prod_one", note: "Fog." }, TASK] as const) {
    const { usd, model: modelKey, basis } = await quoteWriting(desk, task);
    await run({ task, modelKey, usd: usd ?? Number.NaN, basis });
  }
  const [rewrite, episode] = news.filter((one) => one.type === "done");
  // The episode task names no production, and undo is told only for a task that does.
  expect(episode).not.toHaveProperty("undo");
  expect(rewrite?.undo).toMatchObject({ root: store.root, productionId: "prod_one" });
  const intent = rewrite?.undo?.inverse as WindowIntent;
  expect(store.production("prod_one")?.sequences).not.toEqual(written);
  const folder = store.file().id;
  const answer = desk.applier.apply({ intent, rev: Number.MAX_SAFE_INTEGER, folder });
  expect(answer).toMatchObject({ ok: true });
  expect(store.production("prod_one")?.sequences).toEqual(written);
});

test("a bill above all that the run could cost is counted, and told", async () => {
  const writers = await openWritersDesk();
  const { mock, store, news } = writers;
  // The reported cost is journaled as it is, not cut down to the reservation, and the difference
  // is told in beyond.
  mock.script("openrouter", "text", { costUsd: 9 });
  const { ended, worst } = await written(writers, WIRES[0], ENDS["it lands"] as End);
  expect(await ended).toBeUndefined();
  expect(store.journal().at(-1)?.costUsd).toBe(9);
  const beyond = { costUsd: 9, reservedUsd: worst, provider: "OpenRouter" };
  expect(news.at(-1)).toMatchObject({ type: "done", beyond });
});
