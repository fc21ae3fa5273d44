/*
 * Presses the writer's run against a faked bridge. One run for a folder and task goes at a time,
 * its mark goes when it ends, and nothing is written before the creator's changes are settled.
 */
import { expect, test, vi } from "vitest";
import type { WriteAsk } from "../../../shared/writer/asks.ts";
import { holdForRefused } from "../../app/changeLine.ts";
import { episodeView, ID, openEpisode, shot } from "./episode.fixture.ts";
import { runWriteAsk } from "./writerAsks.ts";

const rewrite: WriteAsk = { what: "rewrite", productionId: ID, shotId: "shot_1", note: "Angrier." };
const landed = { ok: true, runId: "run_1", inverse: null } as const;
const toast = vi.fn();

test("a rewrite is paid for once", async () => {
  const { asked } = openEpisode(episodeView([shot("shot_1")]), { write: () => landed });
  const run = (usd: number | null) => runWriteAsk(toast, rewrite, usd, "basis");
  // Without a price the first press ends before it marks anything. The second marks the rewrite in
  // the same tick, so the third does nothing.
  expect(await Promise.all([run(null), run(0.01), run(0.01)])).toEqual([false, true, false]);
  expect(asked("write")).toEqual([[rewrite, 0.01, "basis"]]);
});

test("a refused run is told, and can be pressed again", async () => {
  const { asked } = openEpisode(episodeView([shot("shot_1")]), {
    write: () => ({ ok: false, code: "busy", message: "The price rose." }),
  });
  // The second press reaches main because a run's mark is removed however it ends.
  for (const _ of [1, 2]) expect(await runWriteAsk(toast, rewrite, 0.01, "basis")).toBe(false);
  expect(toast).toHaveBeenCalledWith("The price rose.", "error");
  expect(asked("write")).toHaveLength(2);
});

test("nothing is paid for while a text of the creator's waits to be settled", async () => {
  const { asked } = openEpisode(episodeView([shot("shot_1")]), { write: () => landed });
  // Until settled is called, the wait for changes answers false, and the run ends before main is
  // asked.
  const settled = holdForRefused(() => {});
  expect(await runWriteAsk(toast, rewrite, 0.01, "basis")).toBe(false);
  settled();
  expect(await runWriteAsk(toast, rewrite, 0.01, "basis")).toBe(true);
  expect(asked("write")).toHaveLength(1);
});
