import { dirname } from "node:path";

/** What this desk writes, for those who keep what they read. */

const counts = new Map<string, number>();

/** How often this desk wrote or removed the file. */
export const writesOf = (file: string): number => counts.get(file) ?? 0;

/** Running code up to its next pause, with the files that this desk wrote in it, by their folder. */
export interface Stretch {
  written: Map<string, Set<string>>;
}
let present: Stretch | undefined;

export function presentStretch(): Stretch {
  if (!present) {
    present = { written: new Map() };
    queueMicrotask(() => {
      present = undefined;
    });
  }
  return present;
}

export function wrote(file: string): void {
  counts.set(file, writesOf(file) + 1);
  const { written } = presentStretch();
  const folder = dirname(file);
  written.set(folder, (written.get(folder) ?? new Set()).add(file));
}
