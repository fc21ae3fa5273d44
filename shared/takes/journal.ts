import type { JournalEntry } from "../records.ts";

/** How the lines of a folder's journal count. A run writes several; the last one tells what it cost. */

/** Lines of earlier desks carry no mark: their task tells. */
export const isReservation = (line: JournalEntry): boolean =>
  line.reservation ?? line.task.endsWith(" (running)");

/** The last line of each run, and every line that belongs to none. */
export function countingLines(journal: readonly JournalEntry[]): JournalEntry[] {
  const last = new Map(journal.map((line) => [line.runId, line]));
  return journal.filter((line) => !line.runId || last.get(line.runId) === line);
}

/** The runs that a desk left without an outcome: none of them is in `live`. */
export const orphanedReservations = (
  journal: readonly JournalEntry[],
  live: ReadonlySet<string>,
): JournalEntry[] =>
  countingLines(journal).filter(
    (line) => line.runId && isReservation(line) && !live.has(line.runId),
  );
