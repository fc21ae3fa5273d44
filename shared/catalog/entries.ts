import { own } from "../values.ts";
import { DIRECT_PRICES, type DirectKey } from "./prices.ts";
import type { MediaModel, TextModel } from "./types.ts";

/** The models that the desk declares itself, and what it knows of the listed ones by name. */

/* Writers */

export const APPLE_ON_DEVICE = "on-device";
export const APPLE_PRIVATE_CLOUD = "private-cloud";

export const DECLARED_TEXT_MODELS: readonly TextModel[] = [
  {
    key: `apple:${APPLE_ON_DEVICE}`,
    provider: "apple",
    id: APPLE_ON_DEVICE,
    label: "Apple Intelligence",
    vendor: "Apple",
    context: 4096,
    priceIn: 0,
    priceOut: 0,
    local: true,
  },
  {
    key: `apple:${APPLE_PRIVATE_CLOUD}`,
    provider: "apple",
    id: APPLE_PRIVATE_CLOUD,
    label: "Apple Intelligence · Private Cloud Compute",
    vendor: "Apple",
    context: 32768,
    priceIn: 0,
    priceOut: 0,
  },
  {
    key: "anthropic:claude-sonnet-5-5",
    provider: "anthropic",
    id: "claude-sonnet-5-5",
    label: "Claude Sonnet 5.5",
    vendor: "Anthropic",
    twin: "anthropic/claude-sonnet-5.5",
  },
  {
    key: "anthropic:claude-opus-5-5",
    provider: "anthropic",
    id: "claude-opus-5-5",
    label: "Claude Opus 5.5",
    vendor: "Anthropic",
    twin: "anthropic/claude-opus-5.5",
  },
  {
    key: "openai:gpt-6.1-sol",
    provider: "openai",
    id: "gpt-6.1-sol",
    label: "GPT-6.1 Sol",
    vendor: "OpenAI",
    twin: "openai/gpt-6.1-sol",
  },
];

/** The writer of a project that names none, and the last one tried. */
export const DEFAULT_TEXT_MODEL = "openrouter:anthropic/claude-sonnet-5.5";

/* Pictures and clips billed on a key of the provider's own */

export const SEEDANCE_DIRECT = "dreamina-seedance-2-5-260628";
export const SEEDREAM_DIRECT = "dola-seedream-5-0-pro-260628";
export const RUNWARE_SEEDANCE = "bytedance:seedance@2.5";
export const RUNWARE_SEEDREAM = "bytedance:seedream@5.0-pro";

const priced = (key: DirectKey) => ({ key, pricing: DIRECT_PRICES[key].pricing });

/** The pixel size of a Seedance clip, by resolution and ratio. */
export const SEEDANCE_SIZES: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  "480p": {
    "16:9": "854x480",
    "4:3": "752x560",
    "1:1": "640x640",
    "3:4": "560x752",
    "9:16": "480x854",
    "21:9": "992x432",
  },
  "720p": {
    "16:9": "1280x720",
    "4:3": "1112x834",
    "1:1": "960x960",
    "3:4": "834x1112",
    "9:16": "720x1280",
    "21:9": "1470x630",
  },
  "1080p": {
    "16:9": "1920x1080",
    "4:3": "1664x1248",
    "1:1": "1440x1440",
    "3:4": "1248x1664",
    "9:16": "1080x1920",
    "21:9": "2206x946",
  },
};

const SEEDANCE = {
  label: "Seedance 2.5",
  kind: "video",
  ratios: ["16:9", "9:16", "1:1", "4:3", "3:4", "21:9"],
  resolutions: ["480p", "720p", "1080p"],
  durations: Array.from({ length: 27 }, (_, i) => i + 4),
  frames: ["first_frame", "last_frame"],
  maxReferences: 9,
  audio: true,
  sizes: Object.values(SEEDANCE_SIZES).flatMap((byRatio) => Object.values(byRatio)),
  framesSetRatio: true,
  tags: ["direct", "native audio", "30 s"],
} satisfies Partial<MediaModel>;

const SEEDREAM = {
  label: "Seedream 5.0 Pro",
  kind: "image",
  ratios: ["1:1", "16:9", "9:16", "4:3", "3:4", "3:2", "2:3", "21:9"],
  resolutions: ["1K", "2K"],
  maxReferences: 10,
  tags: ["direct", "references"],
} satisfies Partial<MediaModel>;

const SEEDANCE_MAKES =
  "Native scene generation with sound: dialogue, ambience and camera language in one take, 4–30 s.";
const SEEDREAM_MAKES = "Reference-guided stills and character sheets, up to 10 reference images.";

const BYTEPLUS_MODELS: readonly MediaModel[] = [
  {
    ...SEEDANCE,
    ...priced(`byteplus:${SEEDANCE_DIRECT}`),
    provider: "byteplus",
    id: SEEDANCE_DIRECT,
    vendor: "ByteDance · direct",
    description: `${SEEDANCE_MAKES} Direct on your BytePlus ModelArk key.`,
  },
  {
    ...SEEDREAM,
    ...priced(`byteplus:${SEEDREAM_DIRECT}`),
    provider: "byteplus",
    id: SEEDREAM_DIRECT,
    vendor: "ByteDance · direct",
    description: `${SEEDREAM_MAKES} Direct on your BytePlus ModelArk key.`,
  },
];

export const RUNWARE_MODELS: readonly MediaModel[] = [
  {
    ...SEEDANCE,
    ...priced(`runware:${RUNWARE_SEEDANCE}`),
    provider: "runware",
    id: RUNWARE_SEEDANCE,
    vendor: "ByteDance · Runware",
    description: `${SEEDANCE_MAKES} On your Runware key.`,
  },
  {
    ...SEEDREAM,
    ...priced(`runware:${RUNWARE_SEEDREAM}`),
    provider: "runware",
    id: RUNWARE_SEEDREAM,
    vendor: "ByteDance · Runware",
    description: `${SEEDREAM_MAKES} On your Runware key.`,
  },
];

/** The pixel size to ask of a Seedream picture, by resolution and ratio. */
export const SEEDREAM_SIZES: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  "1K": {
    "1:1": "1024x1024",
    "16:9": "1280x720",
    "9:16": "720x1280",
    "4:3": "1152x864",
    "3:4": "864x1152",
    "3:2": "1248x832",
    "2:3": "832x1248",
    "21:9": "1512x648",
  },
  "2K": {
    "1:1": "2048x2048",
    "16:9": "2560x1440",
    "9:16": "1440x2560",
    "4:3": "2304x1728",
    "3:4": "1728x2304",
    "3:2": "2496x1664",
    "2:3": "1664x2496",
    "21:9": "3024x1296",
  },
};

/* Voices */

const eleven = (
  id: "eleven_v4" | "eleven_v3" | "eleven_multilingual_v2",
  label: string,
  description: string,
  tags: string[],
): MediaModel => ({
  ...priced(`elevenlabs:${id}`),
  provider: "elevenlabs",
  id,
  label,
  vendor: "ElevenLabs",
  kind: "voice",
  description,
  ratios: [],
  resolutions: [],
  tags,
});

export const ELEVEN_MODELS: readonly MediaModel[] = [
  eleven("eleven_v4", "Eleven v4", "The newest voice model: natural pacing for narration.", [
    "narration",
    "newest",
  ]),
  eleven(
    "eleven_v3",
    "Eleven v3",
    "Expressive narration and dialogue, with audio tags for delivery.",
    ["expressive"],
  ),
  eleven(
    "eleven_multilingual_v2",
    "Multilingual v2",
    "Stable long-form narration in 29 languages.",
    ["stable"],
  ),
];

const ELEVEN_STS_PER_MINUTE = 0.3;

/** The only model that gives a clip's speech another voice. */
export const ELEVEN_STS_MODEL: MediaModel = {
  key: "elevenlabs:eleven_multilingual_sts_v2",
  provider: "elevenlabs",
  id: "eleven_multilingual_sts_v2",
  label: "Multilingual speech-to-speech v2",
  vendor: "ElevenLabs",
  kind: "voice",
  ratios: [],
  resolutions: [],
  pricing: { kind: "speech-to-speech", perMinute: ELEVEN_STS_PER_MINUTE },
};

/** All that are billed on a key of their provider's own, in the order in which a creator sees them. */
export const DIRECT_MODELS: readonly MediaModel[] = [
  ...BYTEPLUS_MODELS,
  ...RUNWARE_MODELS,
  ...ELEVEN_MODELS,
  ELEVEN_STS_MODEL,
];

/* OpenRouter's models by name */

const OPENROUTER_SEEDANCE = "openrouter:bytedance/seedance-2.5";
const OPENROUTER_SEEDREAM = "openrouter:bytedance-seed/seedream-5-0-pro";

/** Each declared picture or clip model, and the OpenRouter model that is the same one. */
const MEDIA_TWINS: Readonly<Record<string, string>> = {
  [`byteplus:${SEEDANCE_DIRECT}`]: OPENROUTER_SEEDANCE,
  [`byteplus:${SEEDREAM_DIRECT}`]: OPENROUTER_SEEDREAM,
  [`runware:${RUNWARE_SEEDANCE}`]: OPENROUTER_SEEDANCE,
  [`runware:${RUNWARE_SEEDREAM}`]: OPENROUTER_SEEDREAM,
};

export const mediaTwinKey = (key: string): string => own(MEDIA_TWINS, key) ?? key;

/** OpenRouter's writers that stand first, best first. */
export const FEATURED_TEXT: readonly string[] = [
  "anthropic/claude-sonnet-5.5",
  "anthropic/claude-opus-5.5",
  "openai/gpt-6.1-sol",
  "google/gemini-3.8-flash",
  "x-ai/grok-4.7",
  "deepseek/deepseek-v4-pro",
  "moonshotai/kimi-k3",
  "mistralai/mistral-large-2512",
  "qwen/qwen3.8-max-0902",
];

/** OpenRouter's clip models that stand first, best first. */
export const FEATURED_VIDEO: readonly string[] = [
  "bytedance/seedance-2.5",
  "google/veo-3.1",
  "kwaivgi/kling-v3.0-pro",
  "alibaba/wan-3.0",
  "minimax/hailuo-3",
  "runway/gen-4.5",
  "x-ai/grok-imagine-video-1.5",
  "google/veo-3.1-fast",
  "bytedance/seedance-2.0-fast",
];

/** OpenRouter's picture models that stand first, best first. */
export const FEATURED_IMAGE: readonly string[] = [
  "google/gemini-3.1-flash-image",
  "google/gemini-3-pro-image",
  "bytedance-seed/seedream-5-0-pro",
  "openai/gpt-image-2",
  "black-forest-labs/flux.2-pro",
  "krea/krea-2-large",
  "recraft/recraft-v4",
  "qwen/qwen-image-3-pro",
  "bytedance-seed/seedream-5-0-flash",
];
