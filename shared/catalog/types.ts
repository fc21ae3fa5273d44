import type { ProviderId, TakeKind } from "../records.ts";

/** The models a creator can use, as both processes read them. All amounts are US dollars. */

/** Rates that apply once a prompt reaches `fromTokens` tokens. */
export interface PriceTier {
  fromTokens: number;
  priceIn: number;
  priceOut: number;
}

export interface TextRates {
  priceIn: number;
  priceOut: number;
  /** Only when above `priceIn`. */
  priceCached?: number;
  /** Only when above 0. */
  priceRequest?: number;
  priceTiers?: PriceTier[];
}

export interface TextModel extends Partial<TextRates> {
  key: string;
  provider: ProviderId;
  id: string;
  label: string;
  vendor: string;
  context?: number;
  /** The model that an OpenRouter alias routes to now. */
  aliasOf?: string;
  pricedBy?: "list" | "providers";
  /** The OpenRouter id of a model that the desk reaches directly. */
  twin?: string;
  local?: true;
  /** The address of the other machine that serves an Ollama model. */
  runsAt?: string;
}

/** A published amount: a number, or its decimal text. */
export type Published = number | string;

export interface ImageRates {
  perImage?: Published;
  /** At 2K, and at 4K where that has no price of its own. */
  perImageHigh?: Published;
  perImage4K?: Published;
  perOutputToken?: Published;
  perInput?: Published;
  perInputToken?: Published;
  perTextToken?: Published;
}

export type MediaPricing =
  | { kind: "video-skus"; skus: Record<string, Published> }
  | { kind: "per-second"; byResolution: Record<string, Published> }
  /** `others`: where more than one provider may draw, at rates of its own. */
  | ({ kind: "image"; others?: ImageRates[] } & ImageRates)
  | { kind: "voice"; perThousandChars: Published }
  | { kind: "speech-to-speech"; perMinute: Published }
  | { kind: "music"; perClip: Published }
  | { kind: "unknown" };

/** What a picture's request names only where its model's list does. */
export type PictureField = "resolution" | "aspect_ratio";

export type FrameRole = "first_frame" | "last_frame";

export interface MediaModel {
  key: string;
  provider: ProviderId;
  id: string;
  label: string;
  vendor: string;
  kind: TakeKind;
  description?: string;
  ratios: string[];
  resolutions: string[];
  durations?: number[];
  frames?: FrameRole[];
  sizes?: string[];
  framesSetRatio?: true;
  maxReferences?: number;
  /** What the model's list does not name, and a request leaves out. */
  leavesOut?: PictureField[];
  /** The quality that a picture is asked in, and priced at. */
  quality?: "high";
  audio?: true;
  audioIn?: true;
  voices?: string[];
  pricing: MediaPricing;
  tags?: string[];
  createdAt?: number;
}

export interface Catalog {
  image: MediaModel[];
  video: MediaModel[];
  voice: MediaModel[];
  music: MediaModel[];
  text: TextModel[];
  fetchedAt: string;
  offline?: true;
  /** Marks of the form in which a cached catalog was read. */
  textOnly?: true;
  videoRead?: true;
  audioRead?: true;
}
