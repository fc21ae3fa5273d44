import type { MediaPricing } from "./types.ts";

/** The published prices that the desk cites, each with the page it was read from and the day. */

export interface PriceRecord {
  pricing: MediaPricing;
  source: string;
  /** Year-month-day. */
  read: string;
  /** The provider's own statement. Where it differs from `pricing`, `pricing` governs. */
  says: string;
}

/** The models billed on a key of the provider's own. */
export type DirectKey =
  | "byteplus:dreamina-seedance-2-5-260628"
  | "byteplus:dola-seedream-5-0-pro-260628"
  | "runware:bytedance:seedance@2.5"
  | "runware:bytedance:seedream@5.0-pro"
  | "elevenlabs:eleven_v4"
  | "elevenlabs:eleven_v3"
  | "elevenlabs:eleven_multilingual_v2";

const BYTEPLUS_PAGE = "https://docs.byteplus.com/en/docs/ModelArk/1544106";

const elevenLabs = (name: string, words: string): PriceRecord => ({
  pricing: { kind: "voice", perThousandChars: 0.08 },
  source: "https://elevenlabs.io/pricing/api",
  read: "2026-10-11",
  says: `${name} · ${words}`,
});

export const DIRECT_PRICES: Readonly<Record<DirectKey, PriceRecord>> = {
  "byteplus:dreamina-seedance-2-5-260628": {
    pricing: {
      kind: "video-skus",
      skus: { video_tokens: "0.0000107", video_tokens_1080p: "0.0000117" },
    },
    source: BYTEPLUS_PAGE,
    read: "2026-10-11",
    says: "Output 480p and 720p, without input video: 10.70 USD per million tokens; 1080p: 11.7 USD. Tokens = (input duration + output duration) × width × height × frame rate ÷ 1024",
  },
  "byteplus:dola-seedream-5-0-pro-260628": {
    pricing: { kind: "image", perImage: 0.045, perImageHigh: 0.09, perInput: 0.003 },
    source: BYTEPLUS_PAGE,
    read: "2026-10-11",
    says: "Up to 2.61 million pixels (1.5K or lower): 0.045 USD per picture; above: 0.09 USD. Input pictures: the first free, 0.003 USD each from the second",
  },
  "runware:bytedance:seedance@2.5": {
    pricing: {
      kind: "video-skus",
      skus: { video_tokens: "0.0000107", video_tokens_1080p: "0.00001252" },
    },
    source: "https://runware.ai/docs/models/bytedance-seedance-2-5",
    read: "2026-11-03",
    says: "480p and 720p: 10.7 USD per million tokens; 1080p: 12.52 USD. Per second: 0.2304 USD (720p), 0.61354 USD (1080p). 720p, 5 s, text to video with sound: priced 1.17, cost 1.16523",
  },
  "runware:bytedance:seedream@5.0-pro": {
    pricing: { kind: "image", perImage: 0.04815, perImageHigh: 0.0963, perInput: 0.00321 },
    source: "https://runware.ai/docs/models/bytedance-seedream-5-0-pro",
    read: "2026-11-03",
    says: "1.5K output, up to 2.36 megapixels: 0.04815 USD per picture; 2K output, above: 0.0963 USD. Each input picture beyond the first: 0.00321 USD",
  },
  // Priced at its lasting rate: the temporary one ends without notice to the desk.
  "elevenlabs:eleven_v4": elevenLabs(
    "Eleven v4",
    "$0.022 per 1,000 characters (was $0.08, 72 % off until 12 October), the same across plan tiers",
  ),
  "elevenlabs:eleven_v3": elevenLabs(
    "v3",
    "$0.08 per 1,000 characters, the same across plan tiers",
  ),
  "elevenlabs:eleven_multilingual_v2": elevenLabs(
    "v2 Multilingual",
    "$0.08 per 1,000 characters, the same across plan tiers",
  ),
};

/** OpenRouter's music models by model id. Its listings name no price per piece. */
export const MUSIC_PRICES: Readonly<
  Record<string, { perClip: number; source: string; read: string }>
> = {
  "google/lyria-3-clip-preview": {
    perClip: 0.04,
    source: "https://openrouter.ai/google/lyria-3-clip-preview",
    read: "2026-10-22",
  },
  "google/lyria-3-pro-preview": {
    perClip: 0.08,
    source: "https://openrouter.ai/google/lyria-3-pro-preview",
    read: "2026-10-22",
  },
};
