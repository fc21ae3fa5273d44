/** An episode is rendered in two forms: its pictures played with the lines, and its clips. */
export type CutForm = "board" | "cut";

/** The folder path of an episode's movie. */
export const cutFilePath = (productionId: string, which: CutForm = "cut"): string =>
  `media/cuts/${productionId}-${which}.mp4`;

export interface RenderedMovie {
  /** Below the folder. */
  path: string;
  durationSec: number;
}

export interface RenderProgress {
  /** The folder's: a copied show has the same ids. */
  root: string;
  productionId: string;
  which: CutForm;
  /** From 0 to 1. */
  done: number;
}
