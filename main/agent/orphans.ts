import { orphanedReservations } from "../../shared/takes/journal.ts";
import { restoreRescued } from "../desk/answersWaiting.ts";
import { orphanedDrafts } from "../store/journal.ts";
import { now } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import type { Desk } from "./desk.ts";

/** What the writer's runs left behind that ended with their desk, when their folder is opened to write. */

/** Nobody knows what such a run cost: it stays counted at the most that it could. */
export function settleOrphans({ jobs }: Pick<Desk, "jobs">, store: ProjectStore): void {
  const live = new Set(jobs.agentIds());
  for (const { reservation: _, ...line } of orphanedReservations(store.journal(), live)) {
    const task = line.task.replace(" (running)", " (interrupted)");
    store.appendJournal({ ...line, at: now(), task });
  }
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
