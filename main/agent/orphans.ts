import { orphanedReservations, taskOf } from "../../shared/takes/journal.ts";
import { orphanedDrafts } from "../store/journal.ts";
import { now } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { restoreRescued } from "./answersWaiting.ts";
import type { Desk } from "./desk.ts";

/** What the writer's runs left behind that ended with their desk, when their folder is opened to write. */

/** Where its answer does not tell what such a run cost, it stays counted at the most that it could. */
export function settleOrphans(
  { jobs, rescue }: Pick<Desk, "jobs" | "rescue">,
  store: ProjectStore,
): void {
  const live = new Set(jobs.agentIds());
  const orphans = orphanedReservations(store.journal(), live);
  if (orphans.length === 0) return;
  const answers = [...store.drafts(), ...rescue.forFolder(store.root)];
  const costs = new Map(answers.map(({ id, costUsd }) => [id, costUsd]));
  const ended = orphans.map(({ reservation: _, ...line }) => {
    const usd = costs.get(line.runId ?? "");
    const task = usd === undefined ? `${taskOf(line)} (interrupted)` : taskOf(line);
    return { ...line, at: now(), task, estimateUsd: usd ?? line.estimateUsd };
  });
  // At once: each writing waits for the disk, and a stranger's journal may name thousands.
  store.appendJournal(...ended);
}

export function settleOrphanDrafts(
  { jobs, rescue }: Pick<Desk, "jobs" | "rescue">,
  store: ProjectStore,
): void {
  const live = jobs.agentIds();
  restoreRescued(store, rescue, live);
  for (const draft of orphanedDrafts(store.drafts(), new Set(live))) {
    const at = now();
    try {
      if (draft.text.trim() === "") store.removeDraft(draft);
      else store.saveDraft({ ...draft, status: "cut", updatedAt: at, finishedAt: at });
    } catch {
      // It waits for the next opening.
    }
  }
}
