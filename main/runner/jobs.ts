import type { ProviderId, Take } from "../../shared/records.ts";
import { agentHolds, type JobEntry, runCounts } from "../../shared/takes/jobs.ts";
import { isOnItsWay } from "../../shared/takes/money.ts";
import { isWriting } from "../../shared/task.ts";
import type { FolderLocks } from "../store/locks.ts";
import type { Runner } from "./runner.ts";

/**
 * The paid work in flight, whatever screen or folder the creator is in. A folder stays locked for this desk
 * for as long as work of it is under way.
 */

/** The runner tells nothing when it stops asking about a clip that takes too long. */
const RECONCILE_EVERY_MS = 30_000;

/** The folder that a take belongs to. */
export interface TakePlace {
  root: string;
  folderId: string;
}

export interface JobsDeps {
  runner: Pick<Runner, "active" | "unsaved" | "stopSending">;
  locks: Pick<FolderLocks, "hold" | "unhold">;
  debounceMs?: number;
}

export interface Jobs {
  startRun(job: JobEntry, controller: AbortController): void;
  endRun(id: string): void;
  sent(take: Take, place: TakePlace): void;
  /** Holds what the runner picked up again in a folder. */
  resumed(place: TakePlace, has: (id: string) => boolean): void;
  changed(take: Take): void;
  /** What the runner sends or polls now, in any folder. */
  takes(): Take[];
  /** The takes that were made and are not in their folder yet, by their ids. */
  unsaved(): string[];
  runs(): { paid: number; free: number };
  writingIn(root: string): boolean;
  agentIds(): string[];
  /** The most that the writer runs on a provider can still cost. */
  agentHolds(provider: ProviderId): number;
  /** The desk quits: the writer's runs end, and no take is sent any more. */
  stopAll(): void;
}

export function createJobs({ runner, locks, debounceMs = 100 }: JobsDeps): Jobs {
  const runs = new Map<string, { job: JobEntry; controller: AbortController }>();
  const held = new Map<string, { take: Take; place: TakePlace }>();
  let timer: NodeJS.Timeout | undefined;
  let isSoon = false;

  const jobs = (): JobEntry[] => [...runs.values()].map(({ job }) => job);

  function hold(take: Take, place: TakePlace): void {
    held.set(take.id, { take, place });
    locks.hold(place.root, take.id);
    reconcileSoon();
  }

  function letGo(root: string, id: string): void {
    try {
      locks.unhold(root, id);
    } catch (error) {
      console.error("A folder could not be unlocked:", error);
    }
  }

  function reconcile(): Take[] {
    const active = runner.active();
    const ids = new Set(active.map(({ id }) => id));
    for (const [id, { place }] of held) {
      if (ids.has(id)) continue;
      held.delete(id);
      letGo(place.root, id);
    }
    return active;
  }

  function reconcileIn(ms: number): void {
    clearTimeout(timer);
    timer = setTimeout(() => {
      isSoon = false;
      reconcile();
      // The runner lets go of a take a moment after its end is told.
      if ([...held.values()].some(({ take }) => !isOnItsWay(take))) reconcileSoon();
      else if (held.size > 0) reconcileIn(RECONCILE_EVERY_MS);
    }, ms).unref();
  }

  function reconcileSoon(): void {
    if (isSoon) return;
    isSoon = true;
    reconcileIn(debounceMs);
  }

  return {
    startRun(job, controller) {
      runs.set(job.id, { job, controller });
      locks.hold(job.root, job.id);
    },
    endRun(id) {
      const run = runs.get(id);
      if (!run) return;
      runs.delete(id);
      letGo(run.job.root, id);
    },
    sent: hold,
    resumed(place, has) {
      for (const take of runner.active()) {
        if (!held.has(take.id) && has(take.id)) hold(take, place);
      }
    },
    changed(take) {
      const job = held.get(take.id);
      if (!job) return;
      job.take = take;
      reconcileSoon();
    },
    takes: reconcile,
    unsaved: runner.unsaved,
    runs: () => runCounts(jobs()),
    writingIn: (root) => jobs().some((job) => job.root === root && isWriting(job.task)),
    agentIds: () => [...runs.keys()],
    agentHolds: (provider) => agentHolds(jobs(), provider),
    stopAll() {
      runner.stopSending();
      for (const { controller } of runs.values()) controller.abort();
    },
  };
}
