/*
 * Tests the open folder on real projects on disk, with a spy in the window's place. Two delays
 * matter throughout: changes are gathered for 20 ms before they are told, and a look at what
 * others did follows 300 ms after a push. Some tests wait in real time for them, the last one
 * moves a fake clock.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { take } from "../../shared/takes/takes.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { createOpenFolder } from "./openFolder.ts";

const NOW = "2026-01-01T00:00:00.000Z";
const CHANNEL = { name: "Rain", tagline: "", audience: "", promise: "", voice: "" };

function desk() {
  const home = mkdtempSync(join(tmpdir(), "mivo-open-"));
  onTestFinished(() => rmSync(home, { recursive: true, force: true }));
  const made = (name: string): string => {
    const root = join(home, name);
    ProjectStore.create(root, { ...CHANNEL, destinations: [] });
    return root;
  };
  const tell = vi.fn();
  return { made, tell, folder: createOpenFolder(tell) };
}

test("work that goes on in a folder keeps its store when the folder is opened again", () => {
  const { made, folder } = desk();
  const [one, other] = [made("One"), made("Other")];
  const working = folder.enter(one, { writer: true });
  folder.enter(other, { writer: true });

  // The store of the folder that was left still writes, but its writes must not move the clock,
  // which counts for the open folder alone.
  const before = folder.clock();
  working.saveFile({ budgetUsd: 5 });
  expect(folder.clock()).toBe(before);

  // The slash at the end makes another string of the same path. The stores are kept by resolved
  // path, so the same store comes back.
  expect(folder.enter(`${one}/`, { writer: true })).toBe(working);
  const opened = folder.clock();
  working.saveFile({ budgetUsd: 6 });
  // Entering put the clock on and began new revisions from there, so the write after it counts as
  // one change since the opening.
  expect(folder.clock()).toBe(opened + 1);
  expect(folder.revs().changedSince("mivo.json", opened)).toBe(true);
});

test("a take that was made and waits for room is still on its way for the window, which would sell it again", () => {
  const { made } = desk();
  const folder = createOpenFolder(
    () => {},
    () => ["gen_clip"],
    () => ["gen_picture"],
  );
  const store = folder.enter(made("One"), { writer: true });
  // All three records say uncertain. A take that waits or is fetched again is shown as running if
  // it has a remote job, and as submitting if not. The one in neither list keeps its status.
  const unsaved = { status: "uncertain", errorCode: "not_saved", createdAt: NOW } as const;
  const remote = { id: "job", submittedAt: NOW };
  store.saveGeneration(take({ ...unsaved, id: "gen_clip", kind: "video", remote }));
  store.saveGeneration(take({ ...unsaved, id: "gen_picture" }));
  store.saveGeneration(take({ ...unsaved, id: "gen_lost" }));
  const { generations, withoutRoom } = folder.view();
  // The picture is fetched again but isn't reported as waiting for room.
  expect(withoutRoom).toEqual(["gen_clip"]);
  expect(Object.fromEntries(generations.map(({ id, status }) => [id, status]))).toEqual({
    gen_clip: "running",
    gen_picture: "submitting",
    gen_lost: "uncertain",
  });
});

test("a burst of changes is told once, with the newest records", async () => {
  const { made, tell, folder } = desk();
  const store = folder.enter(made("One"), { writer: true });
  // The loop never yields, so the timer of the first change can't fire before the last. The
  // records are read when it fires, which is why the budget told is 100.
  for (let usd = 1; usd <= 100; usd += 1) {
    store.saveFile({ budgetUsd: usd });
    folder.changed();
  }
  await expect.poll(() => tell).toHaveBeenCalled();
  expect(tell).toHaveBeenCalledTimes(1);
  expect(tell.mock.lastCall?.[0].file.budgetUsd).toBe(100);

  folder.lose("2026-01-01T00:00:00.000Z");
  expect(folder.access().readOnly).toBe(true);
  expect(folder.writesHere()).toBe(false);
  // Starts a timer that leaving must clear. The 60 ms below outlast its 20.
  folder.changed();
  folder.leave();
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect(tell).toHaveBeenCalledTimes(1);
});

test("what others did to the folder is told soon after a change of this desk", async () => {
  const { made, tell, folder } = desk();
  const root = made("One");
  const store = folder.enter(root, { writer: true });
  folder.push();
  // Written past the store and unreadable as JSON, as another program might leave it.
  writeFileSync(join(root, "characters", "char_mara.json"), "{");
  store.saveFile({ budgetUsd: 5 });
  folder.push();
  // A push tells only a quick glance, which doesn't have the broken file yet. The later look finds
  // it.
  expect(tell.mock.lastCall?.[0]).toMatchObject({ file: { budgetUsd: 5 }, problems: [] });
  await expect.poll(() => tell.mock.lastCall?.[0].problems).toHaveLength(1);
  const times = tell.mock.calls.length;
  folder.push();
  await new Promise((resolve) => setTimeout(resolve, 500));
  // The push itself tells once. The look that follows it finds the same view as was told last and
  // stays silent, for which 500 ms leave it time.
  expect(tell).toHaveBeenCalledTimes(times + 1);
});

test("a change is told once, also where the look at what others did comes first", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { made, tell, folder } = desk();
  const store = folder.enter(made("One"), { writer: true });
  folder.push();
  // The look is due at 300 ms. The change at 290 would be told at 310, so the look comes first,
  // tells the budget of 5 and cancels the other timer. Without that, 5 would be told twice.
  vi.advanceTimersByTime(290);
  store.saveFile({ budgetUsd: 5 });
  folder.changed();
  vi.advanceTimersByTime(1000);
  expect(tell.mock.calls.map(([view]) => view.file.budgetUsd)).toEqual([undefined, 5]);
});
