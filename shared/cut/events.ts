/** What the cut renderer answers, one JSON object a line. */

export interface Probe {
  durationSec: number;
  hasAudio: boolean;
  hasVideo: boolean;
  width: number | null;
  height: number | null;
}

export type CutEvent =
  | { type: "progress"; done: number }
  | { type: "done"; out: string; durationSec: number }
  | { type: "error"; message: string; diskFull?: true }
  | ({ type: "probe" } & Probe);
