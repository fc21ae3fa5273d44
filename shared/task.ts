import type { TaskName } from "./records.ts";

/** What the writer can be asked to do. */
export type AgentTask =
  | { task: "show" }
  | { task: "episode"; n: number }
  | { task: "rewrite"; productionId: string; shotId?: string; note: string }
  | { task: "watch"; productionId: string }
  | { task: "originality" }
  | { task: "recap"; productionId: string };

/** The tasks in which the writer writes or changes the show. */
const WRITING = ["show", "episode", "rewrite", "recap"] as const satisfies readonly TaskName[];
export type WritingTask = (typeof WRITING)[number];

export const isWriting = (task: TaskName): task is WritingTask =>
  WRITING.some((writing) => writing === task);
