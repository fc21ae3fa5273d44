import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Draft } from "../../shared/records.ts";
import { ProjectStore } from "../store/store.ts";
import { createRescue } from "./answersWaiting.ts";
import { type DraftFacts, startDraft } from "./checkpoints.ts";

let root: string;
let profile: string;
let written: Draft[];
let left: boolean;

beforeEach(() => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-drafts-"));
  root = join(folder, "Show");
  profile = join(folder, "profile");
  mkdirSync(root);
  writeFileSync(join(root, "mivo.json"), "{}");
  written = [];
  left = false;
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  rmSync(join(root, ".."), { recursive: true, force: true });
});

/** The disk refuses the drafts of the folder, or the waiting answers, until it is let go. */
function refuse(path: string): () => void {
  const aside = `${path}-aside`;
  if (existsSync(path)) renameSync(path, aside);
  writeFileSync(path, "");
  return () => {
    rmSync(path);
    if (existsSync(aside)) renameSync(aside, path);
  };
}

const facts: DraftFacts = {
  id: "run_1",
  task: "show",
  asked: "A lamp",
  provider: "openrouter",
  model: "m",
  json: true,
};

function start(store = new ProjectStore(root)) {
  const waiting = createRescue(profile);
  const draft = startDraft({
    store,
    draft: facts,
    writes: () => !left,
    rescue: { save: (record) => waiting.save(root, record), clear: waiting.clear },
    onWrite: (record) => written.push(record),
  });
  return { draft, store, waiting: () => waiting.forFolder(root) };
}

test("a growing answer is written every two seconds, as far as it came", () => {
  const { draft, store } = start();
  expect(store.draft("run_1")).toMatchObject({ ...facts, by: "agent", status: "streaming" });
  for (let length = 1; length <= 100; length++) {
    draft.grow("x".repeat(length));
    vi.advanceTimersByTime(100);
  }
  draft.grow("never seen");
  expect(draft.land("whole", { costUsd: 0.2, cappedAtMax: true })).toBe(true);
  draft.grow("too late");
  vi.advanceTimersByTime(10_000);
  expect(written.map(({ text }) => text.length)).toEqual([0, 20, 40, 60, 80, 100, 5]);
  const at = draft.current.finishedAt;
  expect(store.draft("run_1")).toEqual({
    ...facts,
    by: "agent",
    status: "landed",
    text: "whole",
    costUsd: 0.2,
    cappedAtMax: true,
    startedAt: written[0]?.startedAt,
    updatedAt: at,
    finishedAt: at,
  });
});

test("what was cut stays, and what came to nothing goes", () => {
  const { draft, store } = start();
  expect(draft.end("cut", "abc", 0.1)).toBe(true);
  expect(store.draft("run_1")).toMatchObject({ status: "cut", text: "abc", costUsd: 0.1 });
  expect(start(store).draft.end("stopped", " \n ")).toBe(false);
  expect(readdirSync(join(root, "drafts"))).toEqual([]);
});

test("there is no run without a place for its answer", () => {
  refuse(join(root, "drafts"));
  expect(() => start()).toThrow();
});

test("a checkpoint that the folder refuses is made good by the next", () => {
  const { draft, store, waiting } = start();
  const letGo = refuse(join(root, "drafts"));
  draft.grow("one");
  vi.advanceTimersByTime(60_000);
  expect(waiting()).toEqual([]);
  letGo();
  draft.grow("one, two");
  vi.advanceTimersByTime(2000);
  expect(store.draft("run_1")?.text).toBe("one, two");
});

test("an answer that the folder refuses waits in the profile until the folder takes it", () => {
  const { draft, store, waiting } = start();
  const letGo = refuse(join(root, "drafts"));
  expect(draft.land("whole", { costUsd: 0.2 })).toBe(true);
  draft.unreadable("1.2.0");
  const answer = { status: "unreadable", text: "whole", costUsd: 0.2, refusedBy: "1.2.0" };
  expect(waiting()).toMatchObject([answer]);
  vi.advanceTimersByTime(25_000);
  letGo();
  expect(store.draft("run_1")?.status).toBe("streaming");
  vi.advanceTimersByTime(5000);
  expect(store.draft("run_1")).toMatchObject(answer);
  expect([waiting(), draft.current.status, vi.getTimerCount()]).toEqual([[], "unreadable", 0]);
});

test("an answer is kept out of a folder that the desk has left, and waits as soon as the profile has room", () => {
  const { draft, store, waiting } = start();
  const refusals = [refuse(join(root, "drafts")), refuse(profile)];
  expect(draft.land("whole")).toBe(false);
  left = true;
  for (const letGo of refusals) letGo();
  vi.advanceTimersByTime(3_600_000);
  expect(store.draft("run_1")).toMatchObject({ status: "streaming", text: "" });
  expect(waiting()).toMatchObject([{ status: "landed", text: "whole" }]);
});

test("thirty more tries are made for a draft, however many records it has left", () => {
  const { draft, store } = start();
  refuse(join(root, "drafts"));
  refuse(profile);
  const saves = vi.spyOn(store, "saveDraft");
  expect(draft.land("whole")).toBe(false);
  vi.advanceTimersByTime(95_000);
  draft.unreadable();
  vi.advanceTimersByTime(3_600_000);
  expect(saves).toHaveBeenCalledTimes(2 + 30);
  draft.unreadable();
  expect(vi.getTimerCount()).toBe(0);
});

test("a draft that the creator has landed meanwhile is not brought back", () => {
  const { draft, store, waiting } = start();
  draft.land("whole");
  const letGo = refuse(join(root, "drafts"));
  draft.unreadable("1.2.0");
  letGo();
  const settled: Draft = { ...draft.current, settled: { as: "kept", at: "2026-01-02" } };
  store.saveDraft(settled);
  vi.advanceTimersByTime(60_000);
  expect([store.draft("run_1"), waiting(), vi.getTimerCount()]).toEqual([settled, [], 0]);
});
