/*
 * Follows a writing from the press of its button to the records: the quote, the request to the
 * text model, the draft that is kept, and the change with its inverse. Most tests go through
 * `press`, which quotes and writes like the window, then read the mock's requests and the store.
 * The later ones save a draft by hand and call `rereadDraft`, to settle when a kept answer may
 * still land. The last two follow a rewrite through undo and redo.
 */
import { renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { type BootSnapshot, EVENTS, SYNC } from "../../shared/bridge.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import type { Draft } from "../../shared/records.ts";
import type { WriteAsk } from "../../shared/writer/asks.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { draft } from "../store/desk.fixture.ts";
import { openShow, type ShowDesk } from "./show.fixture.ts";

/**
 * The fixture's show has episode 1 written, so this is the next one that can be asked for.
 */
const SECOND: WriteAsk = { what: "episode", n: 2 };
const NOTE = { what: "rewrite", productionId: "prod_one", note: "Let it rain." } as const;

/**
 * A press, and what is off about it. With nothing set, it agrees to just the price and basis that
 * were quoted.
 */
interface Press {
  ask?: WriteAsk;
  /** How much more the price is now than the button showed. */
  risen?: number;
  /**
   * Sent in place of the quoted basis, as if the button had been drawn for another writer or crew.
   */
  basis?: string;
  /**
   * Run by the table of refusals before the quote is asked for; `press` itself leaves it alone.
   */
  since?(desk: ShowDesk): unknown;
}

/**
 * Lowering the agreed price has the effect of a rise since the button was drawn: with `risen:
 * 0.006` the desk is offered 0.006 less than it just quoted. A quote without a price or basis, as
 * when no key is connected, is sent on as 0 and an empty text.
 */
async function press(desk: ShowDesk, { ask = SECOND, risen = 0, basis }: Press) {
  const quote = await desk.call("quoteWrite", ask);
  return desk.call("write", ask, (quote.usd ?? 0) - risen, basis ?? quote.basis ?? "");
}

/**
 * Counts only requests for text, so other calls that a desk makes to the mock don't disturb the
 * tests.
 */
const sent = ({ mock }: ShowDesk) => mock.requests.filter(({ operation }) => operation === "text");

// Each row spoils one thing and names the code and part of the message that must come back. A
// folder that can't be read in full refuses too, even where the broken file belongs to another
// episode. The unreadable `mivo.json` is tried with each kind of ask, since none may go ahead
// without it.
test.each<[code: string, words: string, Press]>([
  ["connect", "Connect OpenRouter", { since: ({ call }) => call("removeKey", "openrouter") }],
  ["refused", "could not read the writer's price", { risen: Number.NaN }],
  ["refused", "This step now costs up to $", { risen: 0.006 }],
  ["refused", "another writer or another crew", { basis: "openrouter:a/b·0" }],
  ["refused", "This shot is no longer in the script", { ask: { ...NOTE, shotId: "shot_gone" } }],
  ["refused", "Unknown production", { ask: { ...NOTE, productionId: "prod_gone" } }],
  ["refused", "The show already has its plan", { ask: { what: "show" } }],
  ["refused", "Episode 1 is already written", { ask: { what: "episode", n: 1 } }],
  [
    "refused",
    "productions/prod_x.json cannot be read",
    { since: ({ store }) => writeFileSync(join(store.root, "productions", "prod_x.json"), "{") },
  ],
  ...[SECOND, NOTE, { what: "show" } as const].map((ask): [string, string, Press] => [
    "refused",
    "mivo.json cannot be read",
    {
      ask,
      // The file stays valid JSON, but its plan has a form that doesn't read. This is another case
      // than the cut-off file in the row above.
      since({ store }) {
        const file = store.file();
        const text = JSON.stringify({ ...file, show: { ...file.show, plan: { one: "A boat" } } });
        writeFileSync(join(store.root, "mivo.json"), text);
      },
    },
  ]),
  ["refused", "This task does not fit", { ask: { ...NOTE, note: "x".repeat(4e6) } }],
])("a writing that is %s sends, writes and reserves nothing: %s", async (code, words, refusal) => {
  const desk = await openShow();
  // Happens before the quote, so that both the quote and the write meet the spoilt state.
  await refusal.since?.(desk);
  const message = expect.stringContaining(words);
  expect(await press(desk, refusal)).toEqual({ ok: false, code, message });
  expect(sent(desk)).toEqual([]);
  // An empty journal means that no money was set aside, and no draft means that no answer was
  // begun.
  expect([desk.store.journal(), desk.store.drafts()]).toEqual([[], []]);
});

test("a press that is repeated is paid once, while others go on beside it", async () => {
  const desk = await openShow();
  // All three start before any has ended. The first offers 0.004 less than the quote and still
  // passes, where 0.006 is refused in the table above.
  const [first, again, other] = await Promise.all([
    press(desk, { risen: 0.004 }),
    press(desk, {}),
    press(desk, { ask: NOTE }),
  ]);
  expect(first).toMatchObject({ ok: true, inverse: { type: "restoreShowRecords" } });
  // The second press joins the first and gets its answer, with the same inverse.
  expect(again).toEqual(first);
  expect(other).toMatchObject({ ok: true });
  // Three presses, two requests: one for the episode and one for the rewrite.
  expect(sent(desk)).toHaveLength(2);
  expect(desk.store.state().productions).toHaveLength(2);

  // Joining lasts only while the writing runs. Afterwards the same press is a new one, and is
  // refused because the episode exists.
  expect(await press(desk, {})).toMatchObject({ message: expect.stringContaining("is already") });
});

test("nothing is sent for a show that was moved away", async () => {
  const desk = await openShow();
  // Quoted while the folder is still in place, so that only the move can stop the write below.
  const { basis = "" } = await desk.call("quoteWrite", SECOND);
  renameSync(desk.store.root, `${desk.store.root}, renamed`);
  await expect(desk.call("write", SECOND, 1, basis)).rejects.toThrow("no longer in its place");
  expect(sent(desk)).toEqual([]);
});

test("an answer finds its show again that was renamed while it arrived", async () => {
  const desk = await openShow(series(), { paceMs: 5 });
  vi.spyOn(console, "error").mockImplementation(() => {});
  const writing = press(desk, {});
  // Waits for the first word of progress. Renaming any earlier could hit the checks before the
  // request, which is the case of the test above.
  await expect.poll(() => desk.told(EVENTS.onAgent)).not.toEqual([]);
  const moved = `${desk.store.root}, renamed`;
  renameSync(desk.store.root, moved);
  const message = expect.stringContaining("it was moved, or its disk is full");
  expect(await writing).toEqual({ ok: false, code: "refused", message });

  const view = await desk.call("openProject", moved);
  if (!view || !("productions" in view)) throw new Error("The show did not open.");
  // The answer was paid for, so it is kept as a landed draft although the episode could not be
  // written to the old path. Nothing stays held against the budget.
  expect(view.drafts).toEqual([expect.objectContaining({ status: "landed", episode: 2 })]);
  expect(view.spend.heldUsd).toBe(0);
  const ask = { draftId: view.drafts[0]?.id ?? "", what: "episode", n: 2 } as const;
  // Once the show is open at its new path, the kept answer can still become episode 2.
  expect(await desk.call("rereadDraft", ask)).toMatchObject({ ok: true });
});

test.each([
  ["is kept", { text: "No." }, "Mivo could not read this answer. It is kept"],
  [
    "is kept as it was cut",
    { text: "No.", capped: true } as const,
    "reached its length limit before it",
  ],
  ["is not there", { capped: true } as const, "spent its whole length limit thinking"],
])("an unreadable answer %s, and is told so", async (_, turn, words) => {
  const desk = await openShow();
  desk.mock.script("openrouter", "text", turn);
  const message = expect.stringContaining(words);
  expect(await press(desk, {})).toEqual({ ok: false, code: "unreadable", message });
  // Only an answer with text leaves a draft. One that used up its limit before writing a word has
  // nothing to keep.
  expect(desk.store.drafts()).toHaveLength("text" in turn ? 1 : 0);
});

const shot = { description: "Fog.", camera: "", seconds: 4, characters: [] };
const readable = JSON.stringify({ n: 2, title: "Two", logline: "On.", shots: [shot] });
/**
 * A draft that would land as episode 2 if nothing were changed. `members` is spread last, so each
 * row can spoil a single field.
 */
const kept = (members: Partial<Draft> = {}): Draft => ({
  ...draft("run_1", "episode"),
  episode: 2,
  text: readable,
  ...members,
});

// The columns are the title, the draft, what happens before it is read again, and the answer. An
// unreadable draft gets another try if a different version refused it: "0.0.1" lands, while
// "1.0.0" counts as this one and is turned down. In the last row the write is started but not
// awaited, so that it is still running when the draft is read.
test.each<[string, Draft, (desk: ShowDesk) => unknown, object]>([
  [
    "lands",
    kept({ status: "unreadable", refusedBy: "0.0.1" }),
    () => {},
    { ok: true, runId: "run_1" },
  ],
  [
    "that was cut short",
    kept({ status: "cut" }),
    () => {},
    { code: "refused", message: "That kept answer is not waiting any more." },
  ],
  ["for another episode", kept({ episode: 3 }), () => {}, { code: "refused" }],
  ["that this Mivo could not read", kept({ refusedBy: "1.0.0" }), () => {}, { code: "unreadable" }],
  ["that doesn't read", kept({ text: "{" }), () => {}, { code: "unreadable" }],
  [
    "whose episode was written since",
    kept(),
    (desk) => press(desk, {}),
    { code: "refused", message: expect.stringContaining("The show has moved on since") },
  ],
  [
    "while a writing waits for its price",
    kept(),
    (desk) => void desk.call("write", NOTE, 1, "").then(() => {}),
    { code: "refused", message: expect.stringContaining("A writing is running") },
  ],
])("a kept answer %s", async (_, draft, since, answer) => {
  const desk = await openShow();
  desk.store.saveDraft(draft);
  await since(desk);
  const ask = { draftId: "run_1", what: "episode", n: 2 } as const;
  expect(await desk.call("rereadDraft", ask)).toMatchObject(answer);
  // `settled` is set once a draft has been used. A refusal must leave it unset, or the answer
  // could not be tried again.
  const hasLanded = desk.store.draft("run_1")?.settled !== undefined;
  expect(hasLanded).toBe("ok" in answer);
});

/**
 * A kept rewrite of the whole episode, or of one shot if an id is given. Without an id the member
 * is left out altogether.
 */
const rewritten = (shotId?: string): Draft => ({
  ...draft("run_1", "rewrite"),
  ...{ productionId: "prod_one", asked: "Fog.", text: JSON.stringify({ shots: [shot] }) },
  ...(shotId && { shotId }),
  read: [[]],
});
/**
 * The same draft without `read`, as an earlier desk would have left it; it is never landed.
 */
const { read: _, ...unread } = rewritten();

// `later` is a rewrite pressed after the draft was kept. One of the whole episode overtakes the
// drafts for the episode and for its shots; one of shot_a leaves a draft for shot_b waiting.
test.each<[string, Draft, Press | undefined, boolean]>([
  ["of an episode lands", rewritten(), undefined, true],
  ["of an earlier desk is left as it is", unread, undefined, false],
  ["of an episode is overtaken by a later one", rewritten(), { ask: NOTE }, false],
  ["of a shot is overtaken with its episode", rewritten("shot_b"), { ask: NOTE }, false],
  [
    "of a shot is not overtaken by another shot's",
    rewritten("shot_b"),
    { ask: { ...NOTE, shotId: "shot_a" } },
    true,
  ],
])("a kept rewrite %s", async (_, draft, later, lands) => {
  const desk = await openShow();
  desk.store.saveDraft(draft);
  if (later) expect(await press(desk, later)).toMatchObject({ ok: true });
  const { shotId } = draft;
  const ask = { draftId: "run_1", what: "rewrite", productionId: "prod_one" } as const;
  // The ask has to name the same target as the draft, so the shot goes along only if the draft has
  // one.
  const answer = await desk.call("rereadDraft", { ...ask, ...(shotId && { shotId }) });
  expect(answer).toMatchObject(
    lands ? { ok: true } : { message: expect.stringContaining("not waiting") },
  );
  expect(desk.store.draft("run_1")?.settled !== undefined).toBe(lands);
});

/** Answers what takes the change back. */
async function apply(desk: ShowDesk, intent: WindowIntent | null): Promise<WindowIntent | null> {
  if (!intent) throw new Error("nothing to apply");
  const { id: folder } = desk.store.file();
  // Sends the largest safe integer as the revision, so that the tests need not keep count of the
  // desk's own.
  const answer = await desk.call("apply", { intent, rev: Number.MAX_SAFE_INTEGER, folder });
  if (!answer.ok) throw new Error(answer.message);
  return answer.inverse;
}

/**
 * Answers the change that undoes the rewrite, and throws if the rewrite was refused.
 */
async function rewrite(desk: ShowDesk): Promise<WindowIntent | null> {
  const answer = await press(desk, { ask: NOTE });
  if (!answer.ok) throw new Error(answer.message);
  return answer.inverse;
}

test("a kept rewrite waits again once the later one is undone, and not once that is made again", async () => {
  const desk = await openShow();
  desk.store.saveDraft(rewritten());
  // Lists the drafts that the state still offers, which is fewer than the store holds.
  const waiting = () => desk.store.state().drafts.map(({ id }) => id);
  const undo = await rewrite(desk);
  expect(waiting()).toEqual([]);
  // Taking a change back answers its own inverse, which here makes the rewrite again.
  const redo = await apply(desk, undo);
  expect(waiting()).toEqual(["run_1"]);
  await apply(desk, redo);
  expect(waiting()).toEqual([]);
});

test("a page that begins after a rewrite finds how to undo it, for as long as that can be done", async () => {
  const desk = await openShow();
  // Reads the boot snapshot anew each time, as a page that is just starting would.
  const found = () =>
    (desk.shell.read(SYNC.boot) as BootSnapshot).undos.map(({ inverse }) => inverse);
  const undo = await rewrite(desk);
  expect(found()).toEqual([undo]);
  const shotId = desk.store.production("prod_one")?.sequences[0]?.shots[0]?.id ?? "";
  const patch = { description: "Mara waits." };
  const mine = { type: "editShowShot", productionId: "prod_one", shotId, patch } as const;
  const back = await apply(desk, mine);
  // An edit on top hides the undo of the rewrite, since taking that back now would lose the edit.
  // Once the edit is undone the offer returns, and it ends for good when it is used.
  expect(found()).toEqual([]);
  await apply(desk, back);
  expect(found()).toEqual([undo]);
  await apply(desk, undo);
  expect(found()).toEqual([]);
});
