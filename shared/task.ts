/** What the writer can be asked to do. */
export type AgentTask =
  | { task: "show" }
  | { task: "episode"; n: number }
  | { task: "rewrite"; productionId: string; shotId?: string; note: string }
  | { task: "watch"; productionId: string }
  | { task: "originality" }
  | { task: "recap"; productionId: string };
