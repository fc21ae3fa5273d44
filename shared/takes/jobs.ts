import type { ProviderId, TaskName } from "../records.ts";

/** The writer runs in flight, as the list of jobs holds them. */
export interface JobEntry {
  id: string;
  kind: "agent";
  folderId: string;
  root: string;
  provider: ProviderId;
  model: string;
  task: TaskName;
  productionId?: string;
  phase: "streaming";
  startedAt: string;
  heldUsd: number;
  stoppable: true;
}

export interface AgentRun {
  id: string;
  place: { root: string; folderId: string };
  task: TaskName;
  productionId?: string;
  provider: ProviderId;
  model: string;
  startedAt: string;
  /** The most that the run can cost; null when it has no price. */
  worstUsd: number | null;
}

export const agentJob = ({ place, worstUsd, ...run }: AgentRun): JobEntry => ({
  ...run,
  ...place,
  kind: "agent",
  phase: "streaming",
  heldUsd: Math.max(0, worstUsd ?? 0),
  stoppable: true,
});

export function runCounts(jobs: readonly JobEntry[]): { paid: number; free: number } {
  const paid = jobs.filter((job) => job.heldUsd > 0).length;
  return { paid, free: jobs.length - paid };
}

export const agentHolds = (jobs: readonly JobEntry[], provider: ProviderId): number =>
  jobs.reduce((usd, job) => (job.provider === provider ? usd + job.heldUsd : usd), 0);
