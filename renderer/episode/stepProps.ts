import type { EpisodeEdits } from "./state/changes.ts";
import type { EpisodeData } from "./state/data.ts";

/** What the episode page gives to each of its steps. */
export interface StepProps {
  data: EpisodeData;
  edits: EpisodeEdits;
}

export interface EpisodeMoney {
  ceiling: number | undefined;
  /** Whether a price would take the episode past its ceiling. */
  over(usd: number | null | undefined): boolean;
  /** Opens the ceiling's field. */
  change(): void;
}
