import type { TakeParams } from "../records.ts";
import { shortSideOf } from "./sizes.ts";
import { soundOf } from "./sound.ts";
import type { MediaModel } from "./types.ts";

/** What is asked of a take, fitted to what its model offers: the quote, the record and the request hold the same. */

export interface PictureParams {
  ratio: string;
  resolution: string;
}

export interface ClipParams extends PictureParams {
  durationSec: number;
  audio: boolean;
}

const pick = <T>(asked: T | undefined, options: readonly T[], fallback: T): T =>
  asked !== undefined && (options.length === 0 || options.includes(asked))
    ? asked
    : (options[0] ?? fallback);

/** The resolution asked for, else the next larger one that is offered, else the largest. */
export function fitResolution(
  asked: string | undefined,
  options: readonly string[],
  fallback: string,
): string {
  if (asked !== undefined && (options.length === 0 || options.includes(asked))) return asked;
  const wanted = asked === undefined ? undefined : shortSideOf(asked);
  const ranked = options
    .flatMap((name) => {
      const side = shortSideOf(name);
      return side === undefined ? [] : [{ name, side }];
    })
    .sort((a, b) => a.side - b.side);
  const fitting =
    wanted === undefined ? undefined : (ranked.find(({ side }) => side >= wanted) ?? ranked.at(-1));
  return fitting?.name ?? options[0] ?? fallback;
}

export const pictureParams = (model: MediaModel, asked: TakeParams): PictureParams => ({
  ratio: pick(asked.ratio, model.ratios, "1:1"),
  resolution: fitResolution(asked.resolution, model.resolutions, "1K"),
});

export const clipParams = (model: MediaModel, asked: TakeParams): ClipParams => ({
  ratio: pick(asked.ratio, model.ratios, "16:9"),
  resolution: fitResolution(asked.resolution, model.resolutions, "720p"),
  durationSec: pick(asked.durationSec, model.durations ?? [], 5),
  audio: soundOf(model, asked.audio === true),
});

/** A voice without an id goes by its name. */
function voiceParams({ voiceId, voiceName, durationSec }: TakeParams): TakeParams {
  const voice = voiceId ?? voiceName;
  return {
    ...(voice !== undefined && { voiceId: voice }),
    ...(voiceName !== undefined && { voiceName }),
    ...(durationSec !== undefined && { durationSec }),
  };
}

export function normalizeParams(model: MediaModel, asked: TakeParams): TakeParams {
  switch (model.kind) {
    case "image":
      return pictureParams(model, asked);
    case "video":
      return clipParams(model, asked);
    case "voice":
      return voiceParams(asked);
    case "music":
      return {};
  }
}
