/*
 * Checks when createJobs locks and unlocks folders, and what it counts for writer runs. The runner
 * and the locks are plain variables: a test sets active to say what the runner still has, moves
 * the fake clock, and reads held, whose entries are the root and the id.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Take } from "../../shared/records.ts";
import { type AgentRun, agentJob } from "../../shared/takes/jobs.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import { createJobs, type Jobs } from "./jobs.ts";

const place = { root: "/show", folderId: "prj_1" };
const clip = take({ status: "running" });

/**
 * Read through a closure, so a new array is seen at the next reconcile.
 */
let active: Take[];
let held: Set<string>;
let jobs: Jobs;
beforeEach(() => {
  vi.useFakeTimers();
  active = [clip];
  held = new Set();
  jobs = createJobs({
    runner: { active: () => active, unsaved: () => [], stopSending() {} },
    locks: {
      hold: (root, id) => held.add(`${root} ${id}`),
      unhold: (root, id) => held.delete(`${root} ${id}`),
    },
  });
});
afterEach(() => vi.useRealTimers());

test("a folder is held until the runner lets go of a take that ended", () => {
  jobs.sent(clip, place);
  expect([...held]).toEqual(["/show gen_1"]);
  vi.advanceTimersByTime(5000);
  jobs.changed(take({ status: "succeeded" }));
  // Passes run 100 and 200 ms after the change and still find the take active, so the lock stays.
  // The next one, at 300 ms, falls in the step below.
  vi.advanceTimersByTime(250);
  expect(held.size).toBe(1);
  active = [];
  vi.advanceTimersByTime(100);
  expect(held.size).toBe(0);
  expect(vi.getTimerCount()).toBe(0);
});

test("a clip that the runner gives up without a word lets go of its folder within 30 s", () => {
  jobs.resumed(place, (id) => id === clip.id);
  // Passes come at 100 ms and then every 30 s, so the next is due at 60,100 ms.
  vi.advanceTimersByTime(60_000);
  active = [];
  vi.advanceTimersByTime(30_000);
  expect(held.size).toBe(0);
});

test("takes of another folder are not held for this one", () => {
  jobs.resumed(place, () => false);
  expect(held.size).toBe(0);
});

test("writer runs hold their folder and their worst case, until they end or the desk quits", () => {
  const controller = new AbortController();
  const run: AgentRun = {
    id: "run_1",
    place,
    task: "episode",
    model: "m",
    startedAt: "",
    worstUsd: 0.4,
    provider: "openrouter",
  };
  jobs.startRun(agentJob(run), controller);
  // A null worst case counts as a free run and adds nothing to the 0.4.
  jobs.startRun(agentJob({ ...run, id: "run_2", task: "watch", worstUsd: null }), controller);
  expect(jobs.runs()).toEqual({ paid: 1, free: 1 });
  expect(jobs.agentHolds("openrouter")).toBe(0.4);
  expect(jobs.writingIn("/show")).toBe(true);
  jobs.endRun("run_1");
  // Ending a run twice does nothing the second time.
  jobs.endRun("run_1");
  expect(jobs.writingIn("/show")).toBe(false);
  // Each run holds the folder under its own id, so the other lock remains.
  expect([...held]).toEqual(["/show run_2"]);
  jobs.stopAll();
  expect(controller.signal.aborted).toBe(true);
});
