import type { Draft } from "../../shared/records.ts";
import { draftFile } from "../store/paths.ts";
import { now } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { createDraftKeeper, type Rescue } from "./draftKeeper.ts";

/**
 * A writer's answer on disk. It is paid for as it streams, so the folder holds what has arrived from the run's first
 * moment on, whatever becomes of the desk.
 */

const CHECKPOINT_MS = 2000;
const RETRY_MS = 10_000;

/** What the run says of its answer. */
export type DraftFacts = Pick<
  Draft,
  | "id"
  | "task"
  | "productionId"
  | "asked"
  | "episode"
  | "shotId"
  | "known"
  | "read"
  | "crew"
  | "provider"
  | "model"
  | "json"
>;

export interface DraftOptions {
  store: Pick<ProjectStore, "saveDraft" | "removeDraft" | "record">;
  draft: DraftFacts;
  /** Whether this desk may write the folder now. It may have left it by the time that a last write is tried again. */
  writes: () => boolean;
  /** Where an answer waits that the folder does not take at the end of its run. */
  rescue?: Rescue;
  clock?: () => string;
  /** The shortest time between two checkpoints. */
  every?: number;
  retryEvery?: number;
  /** Told every record that is in the folder now. */
  onWrite?: (draft: Draft) => void;
}

interface LandedFacts {
  costUsd?: number | undefined;
  cappedAtMax?: true | undefined;
}

/** The last writes answer whether the draft is kept: in the folder, or waiting to be. */
export interface DraftHandle {
  /** As the folder holds it. */
  readonly current: Draft;
  /** Takes the whole answer so far. */
  grow(text: string): void;
  land(text: string, facts?: LandedFacts): boolean;
  /** This version of the desk could not read the answer, or not land it. */
  unreadable(by?: string): void;
  /** The stream ended early. A draft without text goes. */
  end(status: "cut" | "stopped", text: string, costUsd?: number): boolean;
  drop(): void;
}

/** Fails when the folder does not take the draft: there would be nowhere to keep the answer. */
export function startDraft({
  store,
  draft,
  writes,
  rescue,
  clock = now,
  every = CHECKPOINT_MS,
  retryEvery = RETRY_MS,
  onWrite,
}: DraftOptions): DraftHandle {
  const startedAt = clock();
  let current: Draft = {
    ...draft,
    by: "agent",
    status: "streaming",
    text: "",
    startedAt,
    updatedAt: startedAt,
  };
  /** The answer so far. */
  let grown = "";
  let checkpoint: NodeJS.Timeout | undefined;
  let ended = false;

  function write(record: Draft): void {
    if (!writes()) throw new Error("another Mivo may be writing it");
    store.saveDraft(record);
    current = record;
    onWrite?.(record);
  }

  const keeper = createDraftKeeper({
    write,
    isSettled: (record) => Boolean(store.record(draftFile(record))?.settled),
    rescue,
    retryEvery,
  });

  function stopGrowing(): void {
    clearTimeout(checkpoint);
    ended = true;
  }

  function finish(outcome: Pick<Draft, "status" | "text"> & LandedFacts): boolean {
    stopGrowing();
    const { costUsd, cappedAtMax, ...ending } = outcome;
    const finishedAt = clock();
    return keeper.keep({
      ...(keeper.pending ?? current),
      ...ending,
      ...(costUsd !== undefined && { costUsd }),
      ...(cappedAtMax && { cappedAtMax }),
      updatedAt: finishedAt,
      finishedAt,
    });
  }

  function drop(): void {
    stopGrowing();
    keeper.settle();
    try {
      if (writes()) store.removeDraft(current);
    } catch {
      // The next opening of the folder removes it.
    }
  }

  write(current);

  return {
    get current() {
      return current;
    },

    grow(text) {
      if (ended) return;
      grown = text;
      checkpoint ??= setTimeout(() => {
        checkpoint = undefined;
        if (grown === current.text) return;
        try {
          write({ ...current, text: grown, updatedAt: clock() });
        } catch {
          // The answer goes on, and its next piece brings the next checkpoint.
        }
      }, every).unref();
    },

    land: (text, facts) => finish({ status: "landed", text, ...facts }),

    unreadable(by) {
      keeper.keep({
        ...(keeper.pending ?? current),
        status: "unreadable",
        ...(by !== undefined && { refusedBy: by }),
        updatedAt: clock(),
      });
    },

    end(status, text, costUsd) {
      if (text.trim() !== "") return finish({ status, text, costUsd });
      drop();
      return false;
    },

    drop,
  };
}
