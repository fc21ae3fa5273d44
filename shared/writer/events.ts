import type { WindowIntent } from "../intents.ts";

/** What a provider billed above the most that a run could cost. */
export interface BeyondReservation {
  costUsd: number;
  reservedUsd: number;
  /** The display name. */
  provider: string;
}

/** Takes back what an answer changed in an episode. */
export interface WriterUndo {
  root: string;
  productionId: string;
  inverse: WindowIntent;
}

export interface LandedUndo extends WriterUndo {
  runId: string;
}

interface Ended {
  beyond?: BeyondReservation;
}

export type AgentNews =
  /** `at` is the length of the answer before this piece, in UTF-16 code units. */
  | { type: "token"; text: string; at: number }
  | { type: "thinking" }
  | ({
      type: "error";
      /** In the creator's words. */
      error: string;
      stopped?: boolean;
      /** How the answer is kept in the folder. */
      draft?: "stopped" | "cut" | "unreadable";
      /** The answer reached its length limit without a word. */
      thoughtOnly?: { costUsd: number; model: string };
    } & Ended)
  | ({
      type: "done";
      text: string;
      result: unknown;
      costUsd: number;
      model: string;
      cappedAtMax?: true;
      undo?: WriterUndo;
    } & Ended);

/** What main tells of a writer run while it streams, and how it ended. */
export type AgentEvent = { runId: string } & AgentNews;
