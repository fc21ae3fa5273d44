import type { TakeKind, TakeLinks, TakeParams, TakePresets, TakeReference } from "./records.ts";

/** One take as the window asks for it. Main prices it, and sends it when its button is pressed. */
export interface TakeRequest {
  kind: TakeKind;
  /** The provider's id, a colon and the provider's own model id. */
  modelKey: string;
  /** What to draw or film, the line to speak, or the music's brief. */
  prompt: string;
  presets: TakePresets;
  params: TakeParams;
  references: TakeReference[];
  links?: TakeLinks;
  /** The print of the shot that its picture is drawn from, or its line read from. */
  madeOf?: string;
}
