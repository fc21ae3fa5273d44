import type { TakeLinks, TakeParams, TakeReference } from "../records.ts";
import {
  estimateImage,
  estimateMusic,
  estimateRevoice,
  estimateVideo,
  estimateVoice,
} from "./estimates.ts";
import { clipParams, pictureParams } from "./params.ts";
import type { MediaModel } from "./types.ts";

/** The members of a take's request that its price rests on. */
export interface PricedRequest {
  prompt: string;
  params: TakeParams;
  references: readonly Pick<TakeReference, "role">[];
  links?: Pick<TakeLinks, "role">;
}

/** What goes along to be looked at: recordings are no pictures. */
export const picturesOf = <Reference extends Pick<TakeReference, "role">>({
  references,
}: {
  references: readonly Reference[];
}): Reference[] => references.filter(({ role }) => role !== "audio");

/** The price that the window shows and that main charges by. Null: nothing is sent. */
export function takeUsd(model: MediaModel, request: PricedRequest): number | null {
  const { prompt, params, links } = request;
  switch (model.kind) {
    case "image": {
      const { resolution } = pictureParams(model, params);
      return estimateImage(model, resolution, picturesOf(request).length, prompt.length);
    }
    case "video": {
      const pictures = picturesOf(request);
      const references = pictures.filter(({ role }) => role === "reference").length;
      const frames = pictures.length - references;
      const ask = { hasFrame: frames > 0, frames, references };
      return estimateVideo(model, { ...clipParams(model, params), ...ask });
    }
    case "voice":
      return links?.role === "revoice"
        ? estimateRevoice(model, params.durationSec ?? 0)
        : estimateVoice(model, prompt.length);
    case "music":
      return estimateMusic(model);
  }
}
