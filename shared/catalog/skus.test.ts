import { expect, test } from "vitest";
import { DIRECT_PRICES } from "./prices.ts";
import {
  pricesSound,
  priceTake,
  readSkuName,
  readVideoSkus,
  type SkuAsk,
  videoTokens,
} from "./skus.ts";

const ask: SkuAsk = {
  mode: "text",
  audio: true,
  resolution: "720p",
  durationSec: 5,
  tokens: 1000,
  inputImages: 0,
  references: 0,
};

const price = (skus: Record<string, string | number>, more: Partial<SkuAsk> = {}) =>
  priceTake(readVideoSkus(skus), { ...ask, ...more });

test.each([
  ["video_tokens_1080p", { unit: "token", resolution: "1080p" }],
  ["Cents_per_second_output_2K", { unit: "cent-second", resolution: "2k" }],
  ["text_to_video_duration_seconds_text_to_video", { unit: "second", mode: "text" }],
  ["reference_input_images", { unit: "input-image" }],
  [
    "duration_seconds_with_video_input_without_audio",
    { unit: "second", audio: false, unsent: true },
  ],
  [
    "long_reference_duration_seconds_2k",
    { unit: "second", mode: "reference", resolution: "2k", long: true },
  ],
  ["duration_seconds_turbo_1080p", { unit: "second", resolution: "1080p", unclear: true }],
])("%s reads", (name, meaning) => {
  expect(readSkuName(name)).toEqual({ name, ...meaning });
});

test.each([
  "video_tokens_720p_720p",
  "duration_seconds_with_audio_without_audio",
  "duration_seconds_video_tokens",
  "duration_seconds_turbo_with_audio_without_audio",
  "turbo_seconds",
  "with_audio",
  "",
])("%j does not read", (name) => {
  expect(readSkuName(name)).toBeUndefined();
});

test("a list that reads only in part prices nothing", () => {
  expect(price({ duration_seconds: 0.1 })).toBe(0.5);
  expect(price({ duration_seconds: 0.1, duration_seconds_1080p: "soon" })).toBeNull();
  expect(price({ duration_seconds: 0.1, turbo_seconds: 0.2 })).toBeNull();
  expect(price({})).toBeNull();
});

test("an input that is never sent has no price and no sound", () => {
  const skus = { duration_seconds_with_video_input_with_audio: 0.1 };
  expect(price(skus)).toBeNull();
  expect(pricesSound(skus)).toBe(false);
  expect(pricesSound({ duration_seconds_with_audio: 0.1 })).toBe(true);
});

test("the narrowest name governs, unless it only repeats what its broader ones charge", () => {
  const silent = { duration_seconds: 0.1, duration_seconds_without_audio: 0.05 };
  expect(price(silent, { audio: false })).toBe(0.25);
  // 720p repeats the broad price and stands aside; the sound price says something of its own.
  const repeated = {
    duration_seconds: 0.1,
    duration_seconds_720p: 0.1,
    duration_seconds_without_audio: 0.05,
  };
  expect(price(repeated, { audio: false })).toBe(0.25);
  // Two that each say something of their own: the dearer.
  const both = { ...repeated, duration_seconds_720p: 0.08 };
  expect(price(both, { audio: false })).toBe(0.4);
  expect(price({ duration_seconds: 0.1, duration_seconds_720p: 0.1 })).toBe(0.5);
});

test("a name with a word that is new counts where the rest of it fits, if it is dearer", () => {
  const skus = { duration_seconds: 0.1, duration_seconds_1080p: 0.2, turbo_duration_seconds: 0.15 };
  expect(price(skus)).toBe(0.75);
  expect(price(skus, { resolution: "1080p" })).toBe(1);
  expect(price({ duration_seconds: 0.1, duration_seconds_with_audio_new: 0.3 })).toBe(1.5);
  expect(price({ duration_seconds: 0.1, duration_seconds_without_audio_new: 0.3 })).toBe(0.5);
  // A list whose names are all new still has a price.
  expect(price({ turbo_duration_seconds: 0.2, eco_duration_seconds: 0.1 })).toBe(1);
});

test("the dearest way of counting is charged, with every picture and at least the minimum", () => {
  expect(price({ duration_seconds: 0.1, video_tokens: 0.001 })).toBe(1);
  expect(price({ cents_per_second: 10, minimum_cents_per_generation: 75 })).toBe(0.75);
  const pictures = { duration_seconds: 0.1, cents_per_image_input: 1, reference_images: 0.5 };
  expect(price(pictures, { inputImages: 2, references: 0 })).toBe(0.52);
  expect(price(pictures, { inputImages: 2, references: 1 })).toBe(1.02);
  expect(price({ duration_seconds_2k: 0.3 }, { resolution: "2K" })).toBe(1.5);
});

test.each([
  ["byteplus:dreamina-seedance-2-5-260628", "720p", 1280, 720, 108_900, 1.16523],
  ["byteplus:dreamina-seedance-2-5-260628", "1080p", 1920, 1088, 246_840, 2.888028],
  ["runware:bytedance:seedance@2.5", "1080p", 1920, 1088, 246_840, 3.0904368],
] as const)("%s at %s", (key, resolution, width, height, tokens, usd) => {
  const { pricing } = DIRECT_PRICES[key];
  if (pricing.kind !== "video-skus") throw new Error("Not priced by name");
  expect(videoTokens(width, height, 5)).toBe(tokens);
  expect(price(pricing.skus, { resolution, tokens })).toBeCloseTo(usd, 12);
});
