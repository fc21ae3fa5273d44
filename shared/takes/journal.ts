import type { JournalEntry } from "../records.ts";

/** How the lines of a folder's journal count. A run writes several; the last one tells what it cost. */

/** Lines of earlier desks carry no mark: their task tells. */
export const isReservation = (line: JournalEntry): boolean =>
  line.reservation ?? line.task.endsWith(" (running)");

/** How a run ended, at the end of its line's task. Nothing for one that went well. */
const OUTCOME = / \((running|stopped|interrupted|refused)\)$/;

export const taskOf = ({ task }: JournalEntry): string => task.replace(OUTCOME, "");

const outcomeOf = ({ task }: JournalEntry): string | undefined => OUTCOME.exec(task)?.[1];

/** Whether a run did not come back whole, and nobody told what it cost: it counts the most that this can be. */
export function isLost(line: JournalEntry): boolean {
  const outcome = outcomeOf(line);
  const isOpen = outcome === "stopped" || outcome === "interrupted";
  return isOpen && line.costUsd === undefined && line.estimateUsd > 0;
}

export const isRefused = (line: JournalEntry): boolean => outcomeOf(line) === "refused";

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
