/** What the window asks for when a shot of the test folders' show is drawn or filmed. */
import { takeUsd } from "../shared/catalog/takePrice.ts";
import type { MediaModel } from "../shared/catalog/types.ts";
import { upToCents } from "../shared/money.ts";
import type { TakeRequest } from "../shared/takeRequest.ts";

/** A clip begins with the picture at `frame`. */
export function wanted({ kind, key }: MediaModel, prompt: string, frame: string): TakeRequest {
  const films = kind === "video";
  return {
    kind,
    modelKey: key,
    prompt,
    presets: {},
    params: { ratio: "9:16", ...(films && { durationSec: 4 }) },
    references: films ? [{ path: frame, role: "first_frame" }] : [],
    links: { productionId: "prod_one", shotId: "shot_b", role: films ? "clip" : "picture" },
  };
}

/** The price that stands on its button. */
export const priceOf = (model: MediaModel, request: TakeRequest): number =>
  upToCents(takeUsd(model, request) ?? Number.NaN);
