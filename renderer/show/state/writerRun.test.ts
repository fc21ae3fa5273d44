/*
 * Drives a sequence of writer steps against a fake bridge. Each `write` stays open until the test
 * answers it by its place in `answers`, so the state between two steps can be looked at. `turn`
 * lets waiting promises and the stubbed animation frame go through before the next check. The
 * module under test keeps its state from one test to the next, which is why the store and the
 * folder are set anew before each.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Draft } from "../../../shared/records.ts";
import type { AgentNews } from "../../../shared/writer/events.ts";
import { fakeBridge } from "../../app/bridge.fixture.ts";
import { holdForRefused, inLine } from "../../app/changeLine.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { setFolderSnapshot } from "../../app/folder.ts";
import { openConnectSheet } from "../../app/sheets.ts";
import { isWriterBusy, runWriterSteps, writerRun, writtenText } from "./writerRun.ts";

vi.mock("../../app/sheets.ts");

const { root } = folderView();
const steps = [
  { step: { what: "show" }, usd: 0.08, basis: "writer·crew" },
  { step: { what: "episode", n: 1 }, usd: 0.06, basis: "writer·crew" },
] as const;

/**
 * One bridge serves all tests: the module registers its listener for agent news once and remembers
 * that, so news told through a second bridge would reach nobody.
 */
const desk = fakeBridge();
const landed = { ok: true, runId: "run_1", inverse: null } as const;
/** Each answers a step that was sent. */
let answers: ((answer: Awaited<ReturnType<typeof desk.mivo.write>>) => void)[];

beforeEach(() => {
  answers = [];
  desk.answers.write = () => new Promise((answer) => answers.push(answer));
  vi.stubGlobal("mivo", desk.mivo);
  vi.stubGlobal("document", { activeElement: null });
  vi.stubGlobal("HTMLElement", class {});
  // A frame becomes an immediate, so one `turn` after a token is enough for the text to be drawn.
  vi.stubGlobal("requestAnimationFrame", (draw: () => void) => setImmediate(draw));
  setFolderSnapshot(null);
  setFolderSnapshot(folderView());
  writerRun.set(null);
});

const turn = () => new Promise(setImmediate);
const tell = (runId: string, news: AgentNews) => desk.tell("onAgent", { runId, ...news });
const draft = (id: string, members: Partial<Draft>) =>
  ({ id, status: "streaming", text: "", ...members }) as Draft;

test("one sequence at a time writes its steps one after the other, at the prices shown", async () => {
  const written = runWriterSteps(root, steps);
  // Refused although the first call has sent nothing yet: it marks itself as starting before it
  // first waits.
  expect(await runWriterSteps(root, steps)).toBe(false);
  await turn();
  expect(writerRun.get()).toMatchObject({ root, step: { what: "show" }, running: true });
  answers[0]?.(landed);
  await turn();
  expect(writerRun.get()?.step).toEqual({ what: "episode", n: 1 });
  answers[1]?.(landed);
  expect(await written).toBe(true);
  expect([writerRun.get(), isWriterBusy()]).toEqual([null, false]);
  // The bridge is shared with the other tests, so just the last two calls are compared.
  expect(desk.asked("write").slice(-2)).toEqual(
    steps.map(({ step, usd, basis }) => [step, usd, basis]),
  );
});

test("a step that fails ends the sequence, and its words stay", async () => {
  const written = runWriterSteps(root, steps);
  await turn();
  answers[0]?.({ ok: false, code: "refused", message: "The writing now costs more." });
  expect(await written).toBe(false);
  expect(writerRun.get()).toMatchObject({
    running: false,
    failed: "The writing now costs more.",
  });
});

test("nothing more is sent once the show is closed, also after the account is connected", async () => {
  const written = runWriterSteps(root, steps);
  await turn();
  // The folder closes while the first step is out. That step still lands, but the check before the
  // second finds no folder and ends the run with words.
  setFolderSnapshot(null);
  answers[0]?.(landed);
  expect(await written).toBe(false);
  expect(writerRun.get()?.failed).toMatch(/^the show was closed/);

  setFolderSnapshot(folderView());
  void runWriterSteps(root, steps);
  await turn();
  // The earlier run sent one step, so place 1 is the first step of this run.
  answers[1]?.({ ok: false, code: "connect", message: "" });
  await turn();
  expect(writerRun.get()).toBeNull();
  // What the connect sheet is given to go on with: it starts again from the step that was turned
  // down, here the first of the two.
  const [goOn] = vi.mocked(openConnectSheet).mock.lastCall ?? [];
  setFolderSnapshot(null);
  // With the folder closed this stops before `write`. No words are kept either, as there is no run
  // in the store that could be marked as failed.
  goOn?.();
  await turn();
  expect([answers.length, writerRun.get()]).toEqual([2, null]);
  setFolderSnapshot(folderView());
  goOn?.();
  await turn();
  expect(answers).toHaveLength(3);
});

test("nothing is sent into another show that opens while a text is still being saved", async () => {
  let saved = (): void => {};
  // Keeps the line of changes occupied until `saved` is called, so the sequence is still waiting
  // when the folder is swapped.
  void inLine(() => new Promise<void>((done) => (saved = done)));
  const written = runWriterSteps(root, steps);
  await turn();
  setFolderSnapshot(folderView({ root: "/elsewhere" }));
  saved();
  expect(await written).toBe(false);
  expect([answers.length, isWriterBusy()]).toEqual([0, false]);
});

test("nothing is written over a text that could not be saved", async () => {
  const settled = holdForRefused(() => {});
  expect(await runWriterSteps(root, steps)).toBe(false);
  settled();
  expect([answers.length, isWriterBusy()]).toEqual([0, false]);
});

test("the answer of the step is followed, whatever else streams beside it", async () => {
  void runWriterSteps(root, steps.slice(1));
  await turn();
  // The step is episode 1, so the last draft is the one to follow, though two others stand before
  // it.
  const drafts = [
    draft("run_rewrite", { task: "rewrite" }),
    draft("run_2", { task: "episode", episode: 2 }),
    draft("run_1", { task: "episode", episode: 1 }),
  ];
  setFolderSnapshot(folderView({ rev: 2, drafts }));
  tell("run_rewrite", { type: "token", text: "no", at: 0 });
  tell("run_2", { type: "thinking" });
  expect(writerRun.get()?.thinking).toBe(false);
  tell("run_1", { type: "thinking" });
  expect(writerRun.get()?.thinking).toBe(true);

  // Pieces may be told twice, and overlap.
  for (const [text, at] of [
    ["Twel", 0],
    ["Twel", 0],
    ["lve", 3],
    ["", 9],
    [" on", 6],
  ] as const) {
    // The repeated "Twel" ends at 4, no further than the text, and is dropped. "lve" at 3 keeps
    // "Twe" and makes "Twelve". The empty piece at 9 passes the length check but cuts and adds
    // nothing, and " on" at 6 completes the text.
    tell("run_1", { type: "token", text, at });
  }
  await turn();
  expect(writtenText.get()).toBe("Twelve on");
  expect(writerRun.get()?.thinking).toBe(false);
});
