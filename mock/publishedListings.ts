/*
 * Holds fixed entries for clips, pictures and voices, and reckons the price of pictures that are
 * billed by the token. The price takes two steps: a token count, from a formula or from a table by
 * resolution, and then the rate of the model's first provider. The id constants tie a picture's
 * listing, its providers and its way of counting together, so a change to one has to fit the
 * others. Models without a provider entry get no price here and are left to the caller's own
 * estimate.
 */
import { ratioValue } from "../shared/catalog/sizes.ts";
import { own } from "../shared/values.ts";
import { type Fields, text } from "./exchange.ts";

/**
 * Entries of OpenRouter's lists as they stood in public in the autumn of 2026, without the fields that the desk does
 * not read.
 */

const seconds = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i);

/* Clips */

const SHAPES = ["21:9", "16:9", "4:3", "1:1", "3:4", "9:16"];

/**
 * An entry here replaces the generated one with the same id in clipListings. The keys of
 * pricing_skus differ from model to model, and no single key occurs in all of them; the clip route
 * hands the whole record to estimateVideo. Durations aren't always in rising order, and one list
 * starts with -1, so the first value can't be taken for the shortest.
 */
export const CLIPS = [
  {
    id: "heygen/heygen-video-1",
    name: "HeyGen: HeyGen Video",
    created: 1790798684,
    supported_resolutions: ["480p", "768p", "1080p", "2K"],
    supported_aspect_ratios: SHAPES,
    supported_sizes: null,
    supported_durations: seconds(5, 30),
    supported_frame_images: ["first_frame"],
    generate_audio: false,
    allowed_passthrough_parameters: ["prompt_enhancement"],
    pricing_skus: {
      duration_seconds_2k: "0.1",
      duration_seconds_480p: "0.02",
      duration_seconds_768p: "0.036",
      duration_seconds_1080p: "0.1",
      reference_input_images: "0.04",
      long_duration_seconds_2k: "0.105",
      long_duration_seconds_480p: "0.045",
      long_duration_seconds_768p: "0.075",
      long_duration_seconds_1080p: "0.105",
      reference_duration_seconds_2k: "0.18",
      reference_duration_seconds_480p: "0.07",
      reference_duration_seconds_768p: "0.1",
      reference_duration_seconds_1080p: "0.18",
      long_reference_duration_seconds_2k: "0.18",
      long_reference_duration_seconds_480p: "0.07",
      long_reference_duration_seconds_768p: "0.1",
      long_reference_duration_seconds_1080p: "0.18",
    },
  },
  {
    id: "minimax/hailuo-3",
    name: "MiniMax: H3",
    created: 1785366648,
    supported_resolutions: ["2K"],
    supported_aspect_ratios: SHAPES,
    supported_sizes: null,
    supported_durations: seconds(5, 15),
    supported_frame_images: ["first_frame", "last_frame"],
    generate_audio: true,
    allowed_passthrough_parameters: ["aigc_watermark"],
    pricing_skus: { duration_seconds: "0.13", reference_images: "0.04" },
  },
  {
    id: "alibaba/wan-3.0",
    name: "Alibaba: Wan 3.0",
    created: 1787603856,
    supported_resolutions: ["480p", "720p", "1080p"],
    supported_aspect_ratios: ["16:9", "4:3", "1:1", "3:4", "9:16", "21:9"],
    supported_sizes: null,
    supported_durations: seconds(2, 30),
    supported_frame_images: ["first_frame", "last_frame"],
    generate_audio: true,
    allowed_passthrough_parameters: [],
    pricing_skus: {
      duration_seconds_480p: "0.05",
      duration_seconds_720p: "0.1",
      duration_seconds_1080p: "0.2",
    },
  },
  {
    id: "google/veo-3.1-lite",
    name: "Google: Veo 3.1 Lite",
    created: 1776978818,
    supported_resolutions: ["720p", "1080p"],
    supported_aspect_ratios: ["16:9", "9:16"],
    supported_sizes: ["1280x720", "720x1280", "1920x1080", "1080x1920"],
    supported_durations: [8, 4, 6],
    supported_frame_images: ["first_frame", "last_frame"],
    generate_audio: true,
    allowed_passthrough_parameters: ["personGeneration", "aspectRatio", "negativePrompt"],
    pricing_skus: {
      duration_seconds_with_audio: "0.08",
      duration_seconds_without_audio: "0.05",
      duration_seconds_with_audio_720p: "0.05",
      duration_seconds_without_audio_720p: "0.03",
    },
  },
  {
    id: "bytedance/seedance-2.5",
    name: "ByteDance: Seedance 2.5",
    created: 1786141253,
    supported_resolutions: ["480p", "720p", "1080p"],
    supported_aspect_ratios: ["16:9", "4:3", "1:1", "3:4", "9:16", "21:9"],
    supported_sizes: [
      ...["854x480", "752x560", "640x640", "560x752", "480x854", "992x432"],
      ...["1280x720", "1112x834", "960x960", "834x1112", "720x1280", "1470x630"],
      ...["1920x1080", "1440x1080", "1080x1080", "1080x1440", "1080x1920", "2520x1080"],
    ],
    supported_durations: [-1, ...seconds(4, 30)],
    supported_frame_images: ["first_frame", "last_frame"],
    generate_audio: true,
    allowed_passthrough_parameters: ["watermark", "req_key", "output_format"],
    pricing_skus: {
      video_tokens: "0.0000107",
      video_tokens_1080p: "0.0000117",
      video_tokens_without_audio: "0.0000107",
      video_tokens_with_video_input: "0.0000064",
      video_tokens_1080p_with_video_input: "0.000007",
    },
  },
];

/* Pictures, billed by the token */

const SUNBURST = "openai/gpt-image-2.5-sunburst";
const NANO_BANANA = "google/gemini-nano-banana-2.1";

/**
 * The picture route checks an ask against the keys of supported_parameters, so adding or dropping
 * a key changes what is refused. Here the first model takes quality but no resolution, and the
 * second takes resolution but no quality.
 */
export const PICTURES = [
  {
    id: SUNBURST,
    name: "OpenAI: GPT Image 2.5 Sunburst",
    supported_parameters: {
      aspect_ratio: {
        values: ["1:1", "3:2", "2:3", "4:3", "3:4", "16:9", "9:16", "21:9", "auto"],
      },
      quality: { values: ["auto", "low", "medium", "high", "xhigh", "max"] },
      background: { values: ["auto", "transparent", "opaque"] },
      input_references: { min: 0, max: 16 },
    },
  },
  {
    id: NANO_BANANA,
    name: "Google: Nano Banana 2.1",
    created: 1791300825,
    supported_parameters: {
      resolution: { values: ["1K", "2K", "4K"] },
      aspect_ratio: {
        values: [
          ...["1:1", "1:4", "1:8", "2:3", "3:2", "3:4", "4:1"],
          ...["4:3", "4:5", "5:4", "8:1", "9:16", "16:9", "21:9"],
        ],
      },
      input_references: { min: 0, max: 14 },
    },
  },
];

/**
 * The cost is in dollars for a single unit, so token rates are very small numbers.
 */
interface Rate {
  billable: string;
  unit: string;
  cost_usd: number;
}

/**
 * The rate for the drawn picture has to stay last in a provider's pricing, because drawnUsd takes
 * the last element and doesn't look at what it bills.
 */
const drawnAt = (cost_usd: number): Rate => ({ billable: "output_image", unit: "token", cost_usd });

/** What each of a model's providers charges. */
export const PICTURE_PROVIDERS: Readonly<
  Record<string, readonly { provider_name: string; pricing: Rate[] }[]>
> = {
  [SUNBURST]: [
    {
      provider_name: "OpenAI",
      pricing: [
        { billable: "input_text", unit: "token", cost_usd: 0.000005 },
        { billable: "input_image", unit: "token", cost_usd: 0.000008 },
        drawnAt(0.00003),
      ],
    },
  ],
  [NANO_BANANA]: [
    { provider_name: "Google AI Studio", pricing: [drawnAt(0.00003)] },
    { provider_name: "Google Vertex", pricing: [drawnAt(0.00003)] },
  ],
};

/**
 * Tokens for one picture by resolution. At 0.00003 a token, 1K costs 0.0336, 2K 0.0504 and 4K
 * 0.1131 dollars.
 */
const NANO_BANANA_TOKENS = { "1K": 1120, "2K": 1680, "4K": 3770 };
/** Nobody says which "auto" is: the dearest. */
const DETAIL = { low: 16, medium: 24, high: 48, xhigh: 64, max: 96, auto: 96 };

/**
 * Squared and multiplied by the shape, this gives the pixel area of a picture whose short side is
 * 1024.
 */
const SHORT_SIDE = 1024;

/** By the maker's own calculator. */
function sunburstTokens({ quality = "auto", aspect_ratio }: Fields): number {
  // A ratio that ratioValue can't give counts as square.
  const ratio = ratioValue(text(aspect_ratio)) ?? 1;
  // The shape is the long side over the short one, so it is at least 1 and an upright picture
  // costs the same as a lying one: 3:2 and 2:3 both give 1.5.
  const shape = Math.max(ratio, 1 / ratio);
  // A quality that isn't in the table is priced like "auto", at 96.
  const long = own(DETAIL, text(quality)) ?? DETAIL.auto;
  const short = Math.round(long / shape);
  // High quality at 3:2 has a long side of 48 and a short one of 32, so 1,536 cells. Times
  // 2,000,000 + 1,572,864, over 4,000,000, that is 1371.98, rounded up to 1,372 tokens, or about
  // 0.041 dollars at 0.00003 each. A medium square comes to 439 tokens.
  return Math.ceil((long * short * (2_000_000 + SHORT_SIDE ** 2 * shape)) / 4_000_000);
}

/** What a picture of a model that is billed by the token costs, without what it reads. */
export function drawnUsd(ask: Fields): number | undefined {
  // The first provider sets the price, even where several are listed. Undefined, unlike 0, tells
  // the picture route to fall back on its estimate per image.
  const [provider] = own(PICTURE_PROVIDERS, text(ask.model)) ?? [];
  if (!provider) return undefined;
  // Every model but Sunburst is counted by the Nano Banana table, with 1K for a missing or unknown
  // resolution. Another model added to PICTURE_PROVIDERS would be counted that way too unless it
  // gets a case of its own.
  const tokens =
    ask.model === SUNBURST
      ? sunburstTokens(ask)
      : (own<number>(NANO_BANANA_TOKENS, text(ask.resolution)) ?? NANO_BANANA_TOKENS["1K"]);
  return tokens * (provider.pricing.at(-1)?.cost_usd ?? 0);
}

/* Voices */

export const VOICES = [
  {
    id: "elevenlabs/eleven-v4",
    name: "ElevenLabs: Eleven v4",
    pricing: { prompt: "0.00008", completion: "0" },
    supported_voices: [
      ...["george", "sarah", "adam", "alice", "bella", "bill", "brian"],
      ...["callum", "charlie", "chris", "daniel", "eric", "harry", "jessica"],
      ...["laura", "liam", "lily", "matilda", "river", "roger", "will"],
    ],
  },
  {
    id: "heygen/heygen-voice-1",
    name: "HeyGen: HeyGen Voice",
    pricing: { prompt: "0.000015", completion: "0" },
    supported_voices: [
      ...["nadine", "tabitha", "bram", "gareth", "noelle"],
      ...["meredith", "sabrina", "lucian", "weston", "vincent"],
    ],
  },
];
