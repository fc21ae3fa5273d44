import { expect, test } from "vitest";
import {
  clipDurations,
  estimateImage,
  estimateMusic,
  estimateRevoice,
  estimateVideo,
  estimateVoice,
  type VideoAsk,
} from "./estimates.ts";
import { declaredModel, mediaModel, seedance, seedream } from "./fixtures.ts";

const ask: VideoAsk = {
  resolution: "720p",
  ratio: "16:9",
  durationSec: 5,
  audio: true,
  hasFrame: false,
};

test.each<[string, Partial<VideoAsk>, number | null]>([
  ["from words", {}, 1.1652],
  ["from a first frame, at the largest size", { hasFrame: true }, 1.2008],
  ["in any shape", { ratio: "adaptive" }, 1.2008],
  ["at 1080p", { resolution: "1080p" }, 2.888],
  ["at 1080p from a frame", { resolution: "1080p", hasFrame: true, frames: 2 }, 2.9305],
  ["at a resolution that is not offered", { resolution: "2K" }, null],
  ["of no length", { durationSec: 0 }, null],
  ["of a negative length", { durationSec: -5 }, null],
])("a Seedance clip %s", (_, more, usd) => {
  expect(estimateVideo(seedance, { ...ask, ...more })).toBe(usd);
});

test("a short clip costs the seconds that its model bills at least", () => {
  const perSecond = { kind: "per-second", byResolution: { "720p": "0.1" } } as const;
  const kling = mediaModel("video", "kwaivgi/kling-v3.0-pro", perSecond, { durations: [3, 5, 10] });
  expect(estimateVideo(kling, { ...ask, durationSec: 3 })).toBe(0.5);
  expect(estimateVideo(kling, { ...ask, resolution: "1080p" })).toBeNull();
  expect(clipDurations(kling)).toEqual([5, 10]);
  expect(clipDurations({ ...kling, durations: [3, 4] })).toEqual([3, 4]);
  expect(clipDurations(seedance)).toHaveLength(27);
});

test("a clip whose price list reads only in part has no estimate", () => {
  const skus = { duration_seconds: 0.1, turbo_seconds: 0.1 };
  expect(estimateVideo(mediaModel("video", "x/y", { kind: "video-skus", skus }), ask)).toBeNull();
});

test.each([
  [seedream, "1K", 0, 0.045],
  [seedream, "2K", 3, 0.099],
  [declaredModel("runware:bytedance:seedream@5.0-pro"), "2K", 3, 0.1059],
])("a picture priced as one: %#", (model, resolution, references, usd) => {
  expect(estimateImage(model, resolution, references)).toBe(usd);
});

test("a picture priced by tokens", () => {
  const pricing = { kind: "image", perOutputToken: 0.001, perTextToken: "0.0001" } as const;
  const model = mediaModel("image", "google/gemini", pricing);
  const openai = { ...model, id: "openai/gpt-image-2" };
  expect(estimateImage(model, "1K", 2)).toBe(1.63);
  expect(estimateImage(model, "768p", 2)).toBe(1.63);
  expect(estimateImage(model, "4K", 0, 300)).toBe(2.8);
  expect(estimateImage(model, "4K", 0, 3300)).toBe(2.81);
  expect(estimateImage(openai, "4K", 2)).toBe(7.1);
  const read = { ...pricing, perInputToken: 0.00001 };
  expect(estimateImage({ ...openai, pricing: read }, "1K", 2)).toBe(7.132);
});

test.each([
  ["a negative amount", { kind: "image", perImage: -1 }],
  [
    "a negative amount in text, though another applies",
    { kind: "image", perImage: 1, perTextToken: "-0.5" },
  ],
  ["an amount that does not read", { kind: "image", perImage: "soon" }],
  ["only a price for large ones", { kind: "image", perImageHigh: 1 }],
  ["another kind of price", { kind: "music", perClip: 1 }],
] as const)("a picture with %s has no estimate", (_, pricing) => {
  expect(estimateImage(mediaModel("image", "x/y", pricing), "1K", 0)).toBeNull();
});

test("speech, another voice for a clip, and music", () => {
  const v3 = declaredModel("elevenlabs:eleven_v3");
  const revoicing = declaredModel("elevenlabs:eleven_multilingual_sts_v2");
  const music = mediaModel("music", "google/lyria-3-pro-preview", { kind: "music", perClip: 0.08 });
  expect([120, -1, Number.NaN].map((n) => estimateVoice(v3, n))).toEqual([0.0096, null, null]);
  expect([7, 1, 0].map((s) => estimateRevoice(revoicing, s))).toEqual([0.0351, 0.005, null]);
  expect([music, v3].map(estimateMusic)).toEqual([0.08, null]);
  expect(estimateVoice(revoicing, 120)).toBeNull();
});
