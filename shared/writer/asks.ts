import type { AgentTask } from "../task.ts";
import type { KeptFor } from "./keptAnswers.ts";

/** What the window asks of the writer, and the price that it shows before. */

export type WriteAsk =
  | { what: "show" }
  | { what: "episode"; n: number }
  | { what: "rewrite"; productionId: string; shotId?: string; note: string }
  | { what: "recap"; productionId: string };

export function writingTask(ask: WriteAsk): AgentTask {
  switch (ask.what) {
    case "show":
      return { task: "show" };
    case "episode":
      return { task: "episode", n: ask.n };
    case "recap":
      return { task: "recap", productionId: ask.productionId };
    case "rewrite": {
      const { what: task, ...rewrite } = ask;
      return { task, ...rewrite };
    }
  }
}

/** The most that a run can cost; null when it has no price. */
export interface WriterQuote {
  usd: number | null;
  /** Why it has none, in the creator's words, where that is known. */
  why?: string;
  model: string;
  modelLabel: string;
}

export interface WritingQuote extends WriterQuote {
  /** What the price rests on: a press sends it along, and is refused once it changed. */
  basis?: string;
}

/** A kept answer, and what waits for it. */
export type RereadAsk = { draftId: string } & KeptFor;
