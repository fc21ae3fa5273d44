/** An episode is rendered in two forms: its pictures played with the lines, and its clips. */
export type CutForm = "board" | "cut";

/** The folder path of an episode's movie. */
export const cutFilePath = (productionId: string, which: CutForm = "cut"): string =>
  `media/cuts/${productionId}-${which}.mp4`;
