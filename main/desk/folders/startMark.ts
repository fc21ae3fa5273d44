import { existsSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/**
 * Lies in the profile from before a start opens the last folder until its page is there. A show may come from anybody:
 * one that keeps the desk from its window does so once.
 */
export interface StartMark {
  /** Whether the last start ended before that. */
  isLeft(): boolean;
  leave(): void;
  remove(): void;
}

export function createStartMark(profile: string): StartMark {
  const file = join(profile, "opening");

  /** On a full disk, too, the folder opens. */
  function quietly(work: () => void): void {
    try {
      work();
    } catch (error) {
      console.error("The mark of this start could not be kept:", error);
    }
  }

  return {
    isLeft: () => existsSync(file),
    // Without a sync, for which the first frame would wait.
    leave: () => quietly(() => writeFileSync(file, "")),
    remove: () => quietly(() => rmSync(file, { force: true })),
  };
}
