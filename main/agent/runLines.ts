import type { JournalEntry, TokenCounts } from "../../shared/records.ts";
import type { AgentTask } from "../../shared/task.ts";
import { now } from "../store/recordFiles.ts";

/** What a run leaves in its folder's journal: a line before it is sent, and one once it ended. The last one counts. */

/** What all lines of a run say. */
export interface RunFacts extends Pick<JournalEntry, "provider" | "model"> {
  runId: string;
  modelLabel?: string | undefined;
  task: AgentTask;
}

export interface Outcome {
  /** How the stream failed. */
  failed?: "stopped" | "interrupted" | "refused";
  /** What the provider reported. */
  costUsd?: number | undefined;
  /** What counts without that. */
  estimateUsd: number;
  tokens?: TokenCounts | undefined;
}

const writerOf = ({ runId, provider, model, modelLabel }: RunFacts) => ({
  runId,
  at: now(),
  provider,
  model,
  ...(modelLabel !== undefined && { modelLabel }),
});

const subjectOf = ({ task }: RunFacts) => ({
  ...("productionId" in task && { productionId: task.productionId }),
  ...(task.task === "episode" && { episode: task.n }),
});

export const reservationLine = (run: RunFacts, worstUsd: number): JournalEntry => ({
  ...writerOf(run),
  task: `${run.task.task} (running)`,
  estimateUsd: worstUsd,
  reservation: true,
  ...subjectOf(run),
});

export const outcomeLine = (
  run: RunFacts,
  { failed, costUsd, estimateUsd, tokens }: Outcome,
): JournalEntry => ({
  task: failed ? `${run.task.task} (${failed})` : run.task.task,
  ...(costUsd !== undefined && { costUsd }),
  estimateUsd,
  ...(tokens && { tokens }),
  ...subjectOf(run),
  ...writerOf(run),
});
