import type { Draft } from "../records.ts";

/** The step of a show that an answer was written for. */
export type WrittenStep = { what: "show" } | { what: "episode"; n: number };

/** Whether the writer was asked for that step. */
export const isForStep = (
  { task, episode }: { task: string; episode?: number | undefined },
  step: WrittenStep,
): boolean => task === step.what && (step.what === "show" || episode === step.n);

/**
 * Whether an answer that the folder kept may be landed at that step. `version` is the desk's: where that one could
 * not read the answer, only another may try.
 */
export function mayRereadDraft(draft: Draft, step: WrittenStep, version?: string): boolean {
  const { settled, cappedAtMax, status, refusedBy } = draft;
  if (settled || cappedAtMax || (status !== "unreadable" && status !== "landed")) return false;
  if (version !== undefined && refusedBy === version) return false;
  return isForStep(draft, step);
}
