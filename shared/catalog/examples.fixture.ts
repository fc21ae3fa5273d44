/*
 * Pairs results of the estimators with the dollar amounts they must equal, in rows of name, result
 * and expected price. Some models are declared in the catalog and some are made up with round
 * rates, so that a sum can be checked by hand. The rows call the estimators while the module
 * loads, so a declared model that cannot be found fails the import before a row is compared.
 */
import {
  estimateImage,
  estimateMusic,
  estimateRevoice,
  estimateVideo,
  estimateVoice,
  type VideoAsk,
} from "./estimates.ts";
import { declaredModel, mediaModel, seedance, seedream } from "./fixtures.ts";

/**
 * What known takes cost. The window shows a price and main charges by it, so these come out to the last digit in
 * the sources and in what is built of them for either.
 */

const clip = (more: Partial<VideoAsk> = {}, model = seedance) =>
  estimateVideo(model, {
    resolution: "720p",
    ratio: "16:9",
    durationSec: 5,
    audio: true,
    hasFrame: false,
    ...more,
  });

const perSecond = { kind: "per-second", byResolution: { "720p": "0.1" } } as const;
/**
 * The id begins with a family that is billed for at least 5 seconds, so the 3-second example costs
 * 5 × 0.1 = 0.5. Its list of resolutions is empty, which skips the check for offered ones: at
 * 1080p it is the missing rate that gives null.
 */
export const kling = mediaModel("video", "kwaivgi/kling-v3.0-pro", perSecond);
const halfRead = mediaModel("video", "x/y", {
  kind: "video-skus",
  skus: { duration_seconds: 0.1, turbo_seconds: 0.1 },
});

/**
 * Without perImage the output is billed by the token. At 1K with two references that is 1290 + 2 ×
 * 120 = 1530 tokens, or 1.53, plus 0.1 for the minimum of 1000 prompt tokens: 1.63. A prompt of
 * 3300 characters counts as 1100 tokens and costs 0.11.
 */
const perToken = { kind: "image", perOutputToken: 0.001, perTextToken: "0.0001" } as const;
const gemini = mediaModel("image", "google/gemini", perToken);
/**
 * The start of this id sets 7000 output tokens at whatever size: 7 + 0.1 for the prompt. The
 * references add nothing while no input rate is given.
 */
const openai = mediaModel("image", "openai/gpt-image-2", perToken);
/**
 * Reading two references adds 2 × 1600 × 0.00001 = 0.032 to the 7.1.
 */
const openaiReading = { ...openai, pricing: { ...perToken, perInputToken: 0.00001 } };
/**
 * The sum is 0.04 for the picture, 0.01 for 1000 prompt tokens and 0.032 for two references:
 * 0.082.
 */
const reading = { kind: "image", perImage: 0.04, perInputToken: 1e-5, perTextToken: 1e-5 } as const;
const perPicture = mediaModel("image", "x/z", reading);

const speech = declaredModel("elevenlabs:eleven_v3");
const revoicing = declaredModel("elevenlabs:eleven_multilingual_sts_v2");
const music = mediaModel("music", "google/lyria-3-pro-preview", { kind: "music", perClip: 0.08 });

export const EXAMPLES: readonly (readonly [
  take: string,
  estimate: number | null,
  usd: number | null,
])[] = [
  ["a clip from words", clip(), 1.1652],
  ["a clip from a first frame, at the largest size", clip({ hasFrame: true }), 1.2008],
  ["a clip in any shape", clip({ ratio: "adaptive" }), 1.2008],
  ["a clip at 1080p", clip({ resolution: "1080p" }), 2.888],
  ["a clip at 1080p between two frames", clip({ resolution: "1080p", frames: 2 }), 2.9305],
  ["a clip at a resolution that is not offered", clip({ resolution: "2K" }), null],
  ["a clip of no length", clip({ durationSec: 0 }), null],
  ["a clip of a negative length", clip({ durationSec: -5 }), null],
  ["a clip shorter than its model bills", clip({ durationSec: 3 }, kling), 0.5],
  ["a clip without a rate for its resolution", clip({ resolution: "1080p" }, kling), null],
  ["a clip whose price list reads only in part", clip({}, halfRead), null],

  ["a picture", estimateImage(seedream, "1K", 0), 0.045],
  ["a large picture from three others", estimateImage(seedream, "2K", 3), 0.099],
  [
    "the same picture on Runware",
    estimateImage(declaredModel("runware:bytedance:seedream@5.0-pro"), "2K", 3),
    0.1059,
  ],
  ["a picture by the token", estimateImage(gemini, "1K", 2), 1.63],
  ["a picture by the token, of another size", estimateImage(gemini, "768p", 2), 1.63],
  ["a picture by the token, its prompt short", estimateImage(gemini, "4K", 0, 300), 2.8],
  ["a picture by the token, its prompt long", estimateImage(gemini, "4K", 0, 3300), 2.81],
  ["a picture of a fixed count of tokens", estimateImage(openai, "4K", 2), 7.1],
  ["a picture that is billed for reading others", estimateImage(openaiReading, "1K", 2), 7.132],
  [
    "a picture at its own price, and reading by the token",
    estimateImage(perPicture, "1K", 2),
    0.082,
  ],

  ["a spoken line", estimateVoice(speech, 120), 0.0096],
  ["a line of a negative length", estimateVoice(speech, -1), null],
  ["a line of an unknown length", estimateVoice(speech, Number.NaN), null],
  ["a line from a model that gives a clip another voice", estimateVoice(revoicing, 120), null],
  ["another voice for 7 seconds", estimateRevoice(revoicing, 7), 0.0351],
  ["another voice for a second", estimateRevoice(revoicing, 1), 0.005],
  ["another voice for nothing", estimateRevoice(revoicing, 0), null],
  ["a piece of music", estimateMusic(music), 0.08],
  ["a piece of music from a voice", estimateMusic(speech), null],
];
