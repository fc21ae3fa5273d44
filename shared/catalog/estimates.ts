import { round, roundUp } from "../money.ts";
import { readablePrice } from "../price.ts";
import { own } from "../values.ts";
import { readableMediaModel } from "./readable.ts";
import { dimensions, inBlocks, largestDimensions } from "./sizes.ts";
import { priceTake, readVideoSkus, videoTokens } from "./skus.ts";
import type { ImageRates, MediaModel, Published } from "./types.ts";

/**
 * What one take costs, in dollars. Null: the model publishes no readable price for it, and nothing is spent
 * without one.
 */

/** Some models bill that many seconds however short the clip is. */
const BILLED_FLOORS: readonly (readonly [family: string, seconds: number])[] = [
  ["kwaivgi/kling-v3", 5],
  ["alibaba/wan-3.0", 5],
  ["alibaba/wan-2.7", 5],
];

export const billedFloor = ({ id }: Pick<MediaModel, "id">): number =>
  BILLED_FLOORS.find(([family]) => id.startsWith(family))?.[1] ?? 0;

/** The clip lengths to offer: a shorter one would cost as much as the floor. */
export function clipDurations(model: MediaModel): number[] | undefined {
  const billed = model.durations?.filter((seconds) => seconds >= billedFloor(model));
  return billed && billed.length > 0 ? billed : model.durations;
}

export interface VideoAsk {
  resolution: string;
  /** "adaptive" leaves the shape to the model. */
  ratio: string;
  durationSec: number;
  audio: boolean;
  hasFrame: boolean;
  /** First and last frames. */
  frames?: number;
  /** Loose reference pictures. */
  references?: number;
}

export function estimateVideo(model: MediaModel, ask: VideoAsk): number | null {
  const { pricing } = readableMediaModel(model);
  const { resolution, ratio, audio } = ask;
  // By the second, a clip of no length would be free.
  if (!Number.isFinite(ask.durationSec) || ask.durationSec <= 0) return null;
  if (model.resolutions.length > 0 && !model.resolutions.includes(resolution)) return null;
  const durationSec = Math.max(ask.durationSec, billedFloor(model));
  if (pricing.kind === "per-second") {
    const rate = readablePrice(own(pricing.byResolution, resolution));
    return rate === undefined ? null : round(rate * durationSec);
  }
  if (pricing.kind !== "video-skus") return null;

  const frames = Math.max(0, ask.frames ?? (ask.hasFrame ? 1 : 0));
  const references = Math.max(0, ask.references ?? 0);
  const anyShape = ratio === "adaptive" || (model.framesSetRatio && frames > 0);
  const { width, height } = anyShape
    ? largestDimensions(resolution, model.sizes, model.resolutions)
    : dimensions(resolution, ratio, model.sizes, model.resolutions);
  const usd = priceTake(readVideoSkus(pricing.skus), {
    mode: frames > 0 ? "image" : references > 0 ? "reference" : "text",
    audio,
    resolution,
    durationSec,
    tokens: videoTokens(inBlocks(width), inBlocks(height), durationSec),
    inputImages: frames + references,
    references,
  });
  return usd === null ? null : round(usd);
}

/** An amount that is missing costs nothing. One that does not read makes the whole sum NaN, and so no price. */
const amount = (published: Published | undefined): number =>
  published == null ? 0 : (readablePrice(published) ?? Number.NaN);

function pictureUsd(rates: ImageRates, resolution: string): number {
  const { perImage, perImageHigh = perImage, perImage4K = perImageHigh } = rates;
  if (resolution === "4K") return amount(perImage4K);
  return amount(resolution === "2K" ? perImageHigh : perImage);
}

/** Output tokens of one picture, for the models that are billed by token. */
const IMAGE_TOKENS: Readonly<Record<string, number>> = {
  "512": 750,
  "1K": 1290,
  "2K": 1800,
  "4K": 2700,
};
const TOKENS_PER_REFERENCE = 120;
const OPENAI_IMAGE_TOKENS = 7000;
/** Where the quality is asked for: in every shape up to 2560×1440. */
const HIGH_QUALITY_TOKENS = 2000;
const OPENAI_REFERENCE_TOKENS = 1600;
const PROMPT_TOKENS = 1000;
const CHARS_PER_PROMPT_TOKEN = 3;

function outputTokens({ id, quality }: MediaModel, resolution: string, references: number): number {
  if (quality) return HIGH_QUALITY_TOKENS;
  if (id.startsWith("openai/gpt-image")) return OPENAI_IMAGE_TOKENS;
  return (own(IMAGE_TOKENS, resolution) ?? 1290) + TOKENS_PER_REFERENCE * references;
}

/** What reading the prompt and the references costs, also beside a picture that has a price of its own. */
function inputUsd(rates: ImageRates, references: number, promptChars: number): number {
  const promptTokens = Math.max(PROMPT_TOKENS, Math.ceil(promptChars / CHARS_PER_PROMPT_TOKEN));
  const promptUsd = amount(rates.perTextToken) * promptTokens;
  if (references === 0) return promptUsd;
  const perReference =
    amount(rates.perInput) + amount(rates.perInputToken) * OPENAI_REFERENCE_TOKENS;
  return promptUsd + perReference * references;
}

/** Any of a model's providers may draw the picture: the dearest counts, and one without a price leaves none. */
export function estimateImage(
  model: MediaModel,
  resolution: string,
  references: number,
  promptChars = 0,
): number | null {
  const { pricing } = readableMediaModel(model);
  if (pricing.kind !== "image") return null;
  const usdAt = (rates: ImageRates): number => {
    if (rates.perImage == null && rates.perOutputToken == null) return Number.NaN;
    const outputUsd =
      rates.perImage != null
        ? pictureUsd(rates, resolution)
        : amount(rates.perOutputToken) * outputTokens(model, resolution, references);
    return outputUsd + inputUsd(rates, references, promptChars);
  };
  const usd = Math.max(...[pricing, ...(pricing.others ?? [])].map(usdAt));
  return Number.isNaN(usd) ? null : round(usd);
}

export function estimateVoice({ pricing }: MediaModel, characters: number): number | null {
  if (pricing.kind !== "voice" || !Number.isFinite(characters) || characters < 0) return null;
  const rate = readablePrice(pricing.perThousandChars);
  return rate === undefined ? null : round((rate * characters) / 1000);
}

export function estimateRevoice({ pricing }: MediaModel, seconds: number): number | null {
  if (pricing.kind !== "speech-to-speech" || !Number.isFinite(seconds) || seconds <= 0) return null;
  const rate = readablePrice(pricing.perMinute);
  return rate === undefined ? null : roundUp((rate * seconds) / 60);
}

export function estimateMusic({ pricing }: MediaModel): number | null {
  return pricing.kind === "music" ? (readablePrice(pricing.perClip) ?? null) : null;
}
