import type { Draft } from "../../shared/records.ts";

/**
 * Keeps the last record of an answer until its folder takes it. Meanwhile it waits in the profile, in case this desk ends
 * first.
 */

const RETRIES = 30;

export interface Rescue {
  save(draft: Draft): void;
  clear(id: string): void;
}

export interface KeeperOptions {
  /** Fails when the folder does not take the record. */
  write(draft: Draft): void;
  /** Whether the creator has landed the record that this one was to follow. */
  isSettled(draft: Draft): boolean;
  rescue?: Rescue | undefined;
  retryEvery: number;
}

export interface DraftKeeper {
  /** The record that the folder does not take. */
  readonly pending: Draft | undefined;
  /** Answers whether the record is kept: in the folder, or waiting to be. */
  keep(draft: Draft): boolean;
  /** Nothing is left to be written. */
  settle(): void;
}

/** Thirty more tries are made in all, however many records a draft has left. */
export function createDraftKeeper(options: KeeperOptions): DraftKeeper {
  const { write, isSettled, rescue, retryEvery } = options;
  let pending: Draft | undefined;
  let retry: NodeJS.Timeout | undefined;
  let retries = 0;
  /** Whether the draft waits in the profile. */
  let rescued = false;

  function settle(): void {
    const id = pending?.id;
    pending = undefined;
    clearTimeout(retry);
    retry = undefined;
    rescued = false;
    if (id === undefined) return;
    try {
      rescue?.clear(id);
    } catch {
      // The next opening of the folder clears it.
    }
  }

  function wait(draft: Draft): boolean {
    if (!rescue) return false;
    try {
      rescue.save(draft);
      rescued = true;
      return true;
    } catch {
      return false;
    }
  }

  function tryAgain(): void {
    if (retry || retries === RETRIES) return;
    retry = setTimeout(() => {
      retry = undefined;
      retries++;
      if (!pending) return;
      try {
        if (!isSettled(pending)) write(pending);
        settle();
      } catch {
        tryAgain();
        // A full disk refuses both places, and may have room for one by now.
        if (!rescued) wait(pending);
      }
    }, retryEvery).unref();
  }

  return {
    get pending() {
      return pending;
    },
    keep(draft) {
      try {
        write(draft);
        settle();
        return true;
      } catch {
        pending = draft;
        tryAgain();
        return wait(draft);
      }
    },
    settle,
  };
}
