import { existsSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/**
 * Lies in the profile from before a start opens the last folder until its page is there and main goes on answering it. A
 * show may come from anybody: one that keeps the desk from that does so once.
 */
export interface StartMark {
  /** Whether the last start ended before that. */
  isLeft(): boolean;
  leave(): void;
  remove(): void;
  /** The page works. What it asks of main next may still hold that up. */
  pageCame(): void;
  /** The desk quits in order. Without a page, or after main stood still, that says nothing of the show. */
  quit(): void;
}

const ANSWERS_MS = 5000;
/** Main stood still where a timer is so late. */
const LATE_MS = 1000;

export function createStartMark(profile: string): StartMark {
  const file = join(profile, "opening");
  /** Nothing is held against the show so soon after the page came. */
  let trustedUntil = 0;

  /** On a full disk, too, the folder opens. */
  function quietly(work: () => void): void {
    try {
      work();
    } catch (error) {
      console.error("The mark of this start could not be kept:", error);
    }
  }

  const remove = (): void => quietly(() => rmSync(file, { force: true }));

  const lateFromNow = (): number => performance.now() + ANSWERS_MS + LATE_MS;

  function removeOnceAnswering(): void {
    const late = lateFromNow();
    setTimeout(() => {
      if (performance.now() > late) removeOnceAnswering();
      else remove();
    }, ANSWERS_MS).unref();
  }

  return {
    isLeft: () => existsSync(file),
    // Without a sync, for which the first frame would wait.
    leave: () => quietly(() => writeFileSync(file, "")),
    remove,
    pageCame() {
      trustedUntil = lateFromNow();
      removeOnceAnswering();
    },
    quit() {
      if (performance.now() < trustedUntil) remove();
    },
  };
}
