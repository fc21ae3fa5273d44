import type { EpisodeEdits } from "./state/changes.ts";
import type { EpisodeData } from "./state/data.ts";

/** What the episode page gives to each of its steps. */
export interface StepProps {
  data: EpisodeData;
  edits: EpisodeEdits;
}

export interface EpisodeMoney {
  /** What the episode has cost, as its bar shows it. */
  spent: number;
  ceiling: number | undefined;
  /** Opens the ceiling's field. */
  change(): void;
}
