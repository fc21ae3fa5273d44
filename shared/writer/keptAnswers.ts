import type { Draft } from "../records.ts";

/** The step of a show that an answer was written for. */
export type WrittenStep = { what: "show" } | { what: "episode"; n: number };

/** Whether the writer was asked for that step. */
export const isForStep = (
  { task, episode }: { task: string; episode?: number | undefined },
  step: WrittenStep,
): boolean => task === step.what && (step.what === "show" || episode === step.n);

/** What a kept answer can be landed for: a step, or the rewrite of an episode or of one of its shots. */
export type KeptFor = WrittenStep | { what: "rewrite"; productionId: string; shotId?: string };

/** A rewrite lands over what it was written from. Drafts of earlier desks do not tell. */
const isFor = (draft: Draft, wanted: KeptFor): boolean =>
  wanted.what === "rewrite"
    ? draft.task === wanted.what &&
      draft.read !== undefined &&
      draft.productionId === wanted.productionId &&
      draft.shotId === wanted.shotId
    : isForStep(draft, wanted);

/**
 * Whether an answer that the folder kept may be landed there. `version` is the desk's: where that one could not read
 * the answer, only another may try.
 */
export function mayRereadDraft(draft: Draft, wanted: KeptFor, version?: string): boolean {
  const { settled, cappedAtMax, status, refusedBy } = draft;
  if (settled || cappedAtMax || (status !== "unreadable" && status !== "landed")) return false;
  if (version !== undefined && refusedBy === version) return false;
  return isFor(draft, wanted);
}
