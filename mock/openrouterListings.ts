/*
 * Builds the model lists that the routes send out and that requests are checked and priced
 * against. Small price tables are turned into full entries with a made-up name and common
 * capabilities, then joined with the published entries. Because the same arrays serve both the
 * lists and the lookups, a model added to a price table is at once visible and accepted. All of it
 * is built once, when the module loads.
 */
import { FEATURED_IMAGE, FEATURED_VIDEO } from "../shared/catalog/entries.ts";
import { MUSIC_PRICES } from "../shared/catalog/prices.ts";
import { own } from "../shared/values.ts";
import { CLIPS, PICTURE_PROVIDERS, PICTURES, VOICES } from "./publishedListings.ts";

/**
 * The models that the stand-in for OpenRouter lists, in the form of its lists: those that the desk's crews and
 * defaults name, and the featured ones. Where no entry was published, the prices are of the right size, no more.
 */

const created = Date.UTC(2026, 8, 1) / 1000;

/** What makers don't write with one capital at its start. */
const OWN_SPELLING: Readonly<Record<string, string>> = {
  bytedance: "ByteDance",
  deepseek: "DeepSeek",
  elevenlabs: "ElevenLabs",
  gpt: "GPT",
  heygen: "HeyGen",
  minimax: "MiniMax",
  mistralai: "Mistral AI",
  moonshotai: "Moonshot AI",
  openai: "OpenAI",
  "x-ai": "xAI",
};

/**
 * The whole part is looked up before it is split, or "x-ai" would come out as "X Ai". After that
 * each word gets its own lookup: "gpt-6.1-sol" becomes "GPT 6.1 Sol".
 */
const written = (part: string): string =>
  own(OWN_SPELLING, part) ??
  part
    .split("-")
    .map((word) => own(OWN_SPELLING, word) ?? word.charAt(0).toUpperCase() + word.slice(1))
    .join(" ");

/** "maker/some-model" reads "Maker: Some Model". */
function nameOf(id: string): string {
  const [maker = "", model = ""] = id.split("/").map(written);
  return `${maker}: ${model}`;
}

const listing = (id: string) => ({ id, name: nameOf(id), created, description: nameOf(id) });

/* Pictures */

const PICTURE_USD: Readonly<Record<string, number>> = {
  "bytedance-seed/seedream-5-0-lite": 0.035,
  ...Object.fromEntries(FEATURED_IMAGE.map((id, place) => [id, 0.03 + place / 100])),
};

/**
 * Lookups take the first match, so a generated entry would hide one from PICTURES with the same
 * id.
 */
export const pictureListings = [
  ...Object.keys(PICTURE_USD).map((id) => ({
    ...listing(id),
    supported_parameters: {
      aspect_ratio: { values: ["auto", "1:1", "16:9", "9:16", "4:3", "3:4", "3:2", "2:3", "21:9"] },
      resolution: { values: ["1K", "2K", "4K"] },
      input_references: { max: 14 },
    },
  })),
  ...PICTURES,
];

/**
 * Larger sizes are multiples of the base price: 0.035 gives 0.07 for high and 0.14 for 4K. An id
 * outside the table has a base of 0, which leaves just the price per input.
 */
export function pictureUsd(id: string) {
  const perImage = own(PICTURE_USD, id) ?? 0;
  const sizes = { perImage, perImageHigh: 2 * perImage, perImage4K: 4 * perImage };
  return { kind: "image", ...sizes, perInput: 0.001 } as const;
}

export function pictureProviders(id: string) {
  const { perImage, perImageHigh, perImage4K, perInput } = pictureUsd(id);
  const pricing = [
    { billable: "output_image", unit: "image", cost_usd: perImage },
    { billable: "output_image", unit: "image", variant: "2k", cost_usd: perImageHigh },
    { billable: "output_image", unit: "image", variant: "4k", cost_usd: perImage4K },
    { billable: "input_reference", unit: "image", cost_usd: perInput },
  ];
  // Published providers take the place of the reckoned prices altogether; the two are not merged.
  return own(PICTURE_PROVIDERS, id) ?? [{ provider_name: "Stand-in", pricing }];
}

/* Clips */

const seconds = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i);

/**
 * Prices rise with the place in the featured list: the second costs 0.11 a second, or 0.16 at
 * 1080p. Prices are strings here, as in the published entries. A featured id equal to the one
 * above would replace it.
 */
const CLIP_SKUS: Readonly<Record<string, Record<string, string>>> = {
  "alibaba/wan-3.0-prime": { duration_seconds: "0.12" },
  ...Object.fromEntries(
    FEATURED_VIDEO.map((id, place) => [
      id,
      { duration_seconds: `${0.1 + place / 100}`, duration_seconds_1080p: `${0.15 + place / 100}` },
    ]),
  ),
};

/**
 * Ids with a published entry are left out, so that clipListings doesn't show such a model twice.
 */
const unpublishedClips = Object.entries(CLIP_SKUS)
  .filter(([id]) => !CLIPS.some((clip) => clip.id === id))
  .map(([id, pricing_skus]) => ({
    ...listing(id),
    supported_aspect_ratios: ["16:9", "9:16", "1:1", "4:3", "3:4", "21:9"],
    supported_resolutions: ["720p", "1080p"],
    supported_durations: seconds(3, 15),
    supported_frame_images: ["first_frame", "last_frame"],
    generate_audio: true,
    allowed_passthrough_parameters: id.startsWith("alibaba/wan-3.0") ? ["audio"] : [],
    pricing_skus,
  }));

export const clipListings = [...unpublishedClips, ...CLIPS];

/* Writers, voices and music: all in the list of models, told apart by what they answer with */

const TEXT_USD: Readonly<Record<string, [prompt: string, completion: string]>> = {
  "anthropic/claude-sonnet-5.5": ["0.000002", "0.00001"],
  "anthropic/claude-opus-5.5": ["0.000004", "0.00002"],
  "google/gemini-4-argon": ["0.000002", "0.00001"],
  "openai/gpt-6.1-sol": ["0.000002", "0.000012"],
  "google/gemini-3.8-flash": ["0.0000005", "0.000003"],
  "x-ai/grok-4.7": ["0.000002", "0.00001"],
  "deepseek/deepseek-v4-pro": ["0.0000004", "0.0000016"],
  "moonshotai/kimi-k3": ["0.0000006", "0.0000025"],
  "mistralai/mistral-large-2512": ["0.0000005", "0.0000015"],
  "qwen/qwen3.8-max-0902": ["0.0000012", "0.000006"],
};

export const writerListings = Object.entries(TEXT_USD).map(([id, [prompt, completion]]) => ({
  ...listing(id),
  context_length: 1_000_000,
  architecture: { input_modalities: ["text", "image"], output_modalities: ["text"] },
  pricing: { prompt, completion },
}));

/**
 * Each voice model keeps its own pricing, whose prompt price the speech route multiplies by the
 * number of characters.
 */
export const speechListings = VOICES.map((voice) => ({
  ...voice,
  architecture: { input_modalities: ["text"], output_modalities: ["speech"] },
}));

/**
 * Token prices are zero because a piece of music has a flat price per clip, which the music route
 * reads from MUSIC_PRICES. The ids come from that same table, so each listed model has an entry
 * there.
 */
export const musicListings = Object.keys(MUSIC_PRICES).map((id) => ({
  ...listing(id),
  architecture: { input_modalities: ["text"], output_modalities: ["text", "audio"] },
  pricing: { prompt: "0", completion: "0" },
}));
