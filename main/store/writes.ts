/** What this desk writes, for those who keep what they read. */

const counts = new Map<string, number>();
/** Every file that it wrote or removed, one after another. */
const written: string[] = [];

/** How often this desk wrote or removed the file. */
export const writesOf = (file: string): number => counts.get(file) ?? 0;

export const writesSoFar = (): number => written.length;

/** What it wrote or removed since there were so many writes. */
export const writtenSince = (writes: number): readonly string[] => written.slice(writes);

export function wrote(file: string): void {
  counts.set(file, writesOf(file) + 1);
  written.push(file);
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
