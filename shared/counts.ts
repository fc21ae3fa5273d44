/** The monthly usage counts as the window is told of them. They leave the Mac only with the creator's consent. */

/** Whether each month waits for the creator's look, or leaves without asking. */
export const STATS_MODES = ["ask", "auto"] as const;
export type StatsMode = (typeof STATS_MODES)[number];

/** Where the creator answers: on the card that asks, or in the settings. */
export const STATS_SOURCES = ["card", "connections"] as const;
export type StatsSource = (typeof STATS_SOURCES)[number];

export interface StatsChoice {
  on: boolean;
  mode?: StatsMode;
  source: StatsSource;
}

export const STATS_OUTCOMES = ["sending", "accepted", "refused", "unanswered", "dropped"] as const;
export type StatsOutcome = (typeof STATS_OUTCOMES)[number];

/** A month that left, or was tried. */
export interface SentMonth {
  id: string;
  /** YYYY-MM */
  month: string;
  /** When it was first tried. */
  at: string;
  outcome: StatsOutcome;
  /** Empty when there was none. */
  installId: string;
}

export interface StatsView {
  /** There is somewhere to send the counts to. */
  ready: boolean;
  to: "posthog-eu" | "local" | null;
  on: boolean;
  mode: StatsMode;
  /** The creator has said yes or no at least once. */
  answered: boolean;
  /** It is time to ask for consent. */
  ask: boolean;
  /** How many days of use are recorded. */
  days: number;
  installId: string | null;
  /** The newest first. */
  retiredIds: string[];
  /** The oldest month that waits for the creator's look. */
  waiting: { id: string; month: string } | null;
  /** The newest first. */
  receipts: SentMonth[];
  /** Whom to write to, to have the counts of an id erased. */
  erasure: string;
  /** The page that explains the numbers. */
  numbers: string;
}

/** The exact bytes of a month's message; without an id, of the one that this month would send. */
export interface MonthMessage {
  id: string | null;
  month: string;
  body: string;
}
