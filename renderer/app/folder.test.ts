import { beforeEach, expect, test, vi } from "vitest";
import type { ApplyAnswer } from "../../shared/intents.ts";
import { fakeBridge } from "./bridge.fixture.ts";
import { folderView } from "./folder.fixture.ts";
import {
  applyAdjustCrew,
  applyIntent,
  folderGeneration,
  isStaleRefusal,
  isWritingRunningRefusal,
  setFolderSnapshot,
  subscribeFolder,
  waitForFolderRev,
} from "./folder.ts";

let desk: ReturnType<typeof fakeBridge>;
beforeEach(() => {
  setFolderSnapshot(null);
  desk = fakeBridge();
  vi.stubGlobal("mivo", desk.mivo);
});

const { file } = folderView();
const intent = { type: "acceptPlan" } as const;

test("a folder's openings and closings are counted, not its changes", () => {
  const start = folderGeneration();
  const counted = [
    folderView(),
    folderView({ rev: 2 }),
    folderView({ rev: 3, file: { ...file, id: "prj_2" } }),
    folderView({ rev: 4, root: "/elsewhere", file: { ...file, id: "prj_2" } }),
    null,
    folderView(),
  ].map((view) => {
    setFolderSnapshot(view);
    return folderGeneration() - start;
  });
  expect(counted).toEqual([1, 1, 2, 3, 4, 5]);
});

test("a change is waited for until it is there, or until another folder is", async () => {
  setFolderSnapshot(folderView({ rev: 5 }));
  const generation = folderGeneration();
  await waitForFolderRev(5, generation);

  const done = vi.fn();
  const waiting = [6, 8].map((rev) => waitForFolderRev(rev, generation).then(() => done(rev)));
  setFolderSnapshot(folderView({ rev: 6 }));
  await waiting[0];
  expect(done.mock.calls).toEqual([[6]]);
  setFolderSnapshot(folderView({ root: "/elsewhere", rev: 1 }));
  await waiting[1];
  await waitForFolderRev(8, generation);
});

test("whoever stops listening while it is told is told no more, and the others still are", () => {
  const heard: string[] = [];
  const stop = subscribeFolder(() => {
    heard.push("once");
    stop();
  });
  const end = subscribeFolder(() => heard.push("always"));
  setFolderSnapshot(folderView());
  setFolderSnapshot(folderView({ rev: 2 }));
  end();
  expect(heard).toEqual(["once", "always", "always"]);
});

test("a change goes out on what the creator saw", async () => {
  await expect(applyIntent(intent)).rejects.toThrow("no folder is open");
  expect(desk.asked("apply")).toEqual([]);

  setFolderSnapshot(folderView({ rev: 7 }));
  await applyIntent(intent);
  await applyIntent(intent, { rev: 0 });
  const answer = await applyIntent(intent, { rev: null });
  expect(desk.asked("apply")).toEqual([7, 0, 7].map((rev) => [{ intent, rev, folder: "prj_1" }]));
  expect(answer).toEqual({ ok: true, rev: 8, inverse: null });
});

test("what main refuses fails in its words, and is told apart by its code", async () => {
  setFolderSnapshot(folderView());
  const refuse = (code: "stale" | "writing_running"): ApplyAnswer & { ok: false } => ({
    ok: false,
    rev: 2,
    refusal: { code },
    message: "Not now.",
  });
  desk.answers.apply = () => refuse("stale");
  const stale = await applyIntent(intent).catch((error) => error);
  expect(stale).toMatchObject({ name: "Refused", message: "Not now.", refusal: { code: "stale" } });
  desk.answers.adjustCrew = () => refuse("writing_running");
  const writing = await applyAdjustCrew(
    {
      type: "adjustShowCrew",
      expect: "",
      from: 0,
      clear: [],
      sound: true,
      rules: [],
      models: { text: "", image: "", references: null, video: "", lines: null, wides: null },
    },
    "Night crew",
  ).catch((error) => error);
  const gate = new Error("folder_in_use");
  expect([stale, writing, gate].map(isStaleRefusal)).toEqual([true, false, false]);
  expect([stale, writing, gate].map(isWritingRunningRefusal)).toEqual([false, true, false]);
});
