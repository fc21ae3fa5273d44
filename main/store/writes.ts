/** What this desk writes, for those who keep what they read. */

/** Who has not asked for so many writes reads everything anew. */
const KEPT = 1000;

/** The last files that it wrote or removed, one after another. */
let written: string[] = [];
/** How many writes came before those. */
let forgotten = 0;

export const writesSoFar = (): number => forgotten + written.length;

/** What it wrote or removed since there were so many writes; nothing where that is no longer known. */
export const writtenSince = (writes: number): readonly string[] | undefined =>
  writes < forgotten ? undefined : written.slice(writes - forgotten);

export function wrote(file: string): void {
  written.push(file);
  if (written.length < 2 * KEPT) return;
  written = written.slice(KEPT);
  forgotten += KEPT;
}

/** Tells running code up to its next pause from what runs later. */
export type Stretch = object;
let present: Stretch | undefined;

export function presentStretch(): Stretch {
  if (!present) {
    present = {};
    queueMicrotask(() => {
      present = undefined;
    });
  }
  return present;
}
