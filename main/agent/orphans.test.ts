/*
 * Follows runs and drafts that outlived their desk through the two settling functions, on a real
 * store in a test folder. The first test compares journal lines and the total spend, the second
 * the drafts in the folder and those that the rescue holds. Both keep one run alive in the desk's
 * jobs, which must stay untouched.
 */
import { expect, test } from "vitest";
import type { Draft, JournalEntry } from "../../shared/records.ts";
import { agentJob } from "../../shared/takes/jobs.ts";
import { draft } from "../store/desk.fixture.ts";
import { settleOrphanDrafts, settleOrphans } from "./orphans.ts";
import { openWritersDesk, type WritersDesk } from "./writer.fixture.ts";

const BEFORE = "2026-01-01T00:00:00.000Z";

/**
 * Starts a job under the run's id, which is what makes the settling functions count that run as
 * live.
 */
function stream({ desk, store }: WritersDesk, id: string): void {
  const place = { root: store.root, folderId: "prj_harbour" };
  const run = { id, place, task: "episode", startedAt: BEFORE, worstUsd: 0.2 } as const;
  const job = agentJob({ ...run, provider: "openrouter", model: "m" });
  desk.jobs.startRun(job, new AbortController());
}

test("a run that ended with its desk stays counted at its worst case where its answer tells no cost, and is settled once", async () => {
  const writers = await openWritersDesk();
  const { desk, store } = writers;
  const reservation = (runId: string): JournalEntry => ({
    runId,
    at: BEFORE,
    provider: "openrouter",
    model: "m",
    task: "episode (running)",
    estimateUsd: 0.2,
    reservation: true,
    episode: 2,
  });
  const before = store.state().spend.totalUsd;
  stream(writers, "run_live");
  // Five reservations, five fates: one has a job, one left nothing, one has its cost in a folder
  // draft, one has it in a rescued draft, and one already has its final line, written below.
  for (const id of ["run_live", "run_dead", "run_told", "run_waits", "run_ended"]) {
    store.appendJournal(reservation(id));
  }
  store.saveDraft({ ...draft("run_told", "episode"), costUsd: 0.03 });
  desk.rescue.save(store.root, { ...draft("run_waits", "episode"), costUsd: 0.01 });
  const { reservation: _, ...ended } = reservation("run_ended");
  store.appendJournal({ ...ended, task: "episode", costUsd: 0.05 });

  settleOrphans(desk, store);
  // The second call must add nothing, since the lines of the first have settled those runs. The
  // slice skips the six lines written above: five reservations and one final line.
  settleOrphans(desk, store);
  const [line, ...others] = store.journal().slice(6);
  expect(others).toMatchObject([
    { runId: "run_told", task: "episode", estimateUsd: 0.03 },
    { runId: "run_waits", task: "episode", estimateUsd: 0.01 },
  ]);
  expect(line).toEqual({
    ...ended,
    runId: "run_dead",
    task: "episode (interrupted)",
    at: expect.not.stringContaining(BEFORE),
  });
  // A final line replaces its reservation in the total. The live and the dead run count 0.2 each,
  // the others 0.05, 0.03 and 0.01, which makes 0.49 on top of what was there.
  expect(store.state().spend.totalUsd).toBeCloseTo(before + 0.2 + 0.2 + 0.05 + 0.03 + 0.01);
});

test("what arrived of an answer is kept, from the folder or the profile", async () => {
  const writers = await openWritersDesk();
  const { desk, store } = writers;
  const streaming = (id: string, text: string): Draft => ({
    ...draft(id, "episode"),
    status: "streaming",
    text,
  });
  stream(writers, "run_live");
  for (const id of ["run_live", "run_cut"]) store.saveDraft(streaming(id, "{"));
  store.saveDraft(streaming("run_blank", " "));
  const settled = { as: "kept", at: BEFORE } as const;
  store.saveDraft({ ...draft("run_kept", "episode"), settled });
  // The rescue also holds an answer for a settled draft, for a run without any draft in the
  // folder, and for the live run.
  for (const id of ["run_kept", "run_landed", "run_live"]) {
    desk.rescue.save(store.root, { ...draft(id, "episode"), text: "whole" });
  }

  settleOrphanDrafts(desk, store);
  const found = new Map(store.drafts().map((kept) => [kept.id, kept]));
  expect(found.get("run_live")).toEqual(streaming("run_live", "{"));
  expect(found.get("run_blank")).toBeUndefined();
  // The settled draft keeps its own text: the rescued "whole" must not overwrite it.
  expect(found.get("run_kept")).toMatchObject({ text: "{}", settled });
  expect(found.get("run_landed")).toMatchObject({ status: "landed", text: "whole" });
  const cut = found.get("run_cut");
  expect(cut).toMatchObject({ status: "cut", text: "{", updatedAt: cut?.finishedAt });
  expect(cut?.finishedAt).toBeDefined();
  // The live run's answer stays in the rescue; the other two have left it.
  expect(desk.rescue.forFolder(store.root).map(({ id }) => id)).toEqual(["run_live"]);
});
