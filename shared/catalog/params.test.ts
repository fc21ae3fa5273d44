/*
 * Checks that what is asked of a model is turned into something it offers, first for the
 * resolution alone and then for a take's whole set of parameters.
 */
import { expect, test } from "vitest";
import { mediaModel } from "./fixtures.ts";
import { fitResolution, normalizeParams } from "./params.ts";

// The fitted value may lie above or below the one asked for: 1080p becomes 4K, yet 2K becomes
// 1.5K. The fallback of 720p counts when nothing is asked, and names that do not read as a size
// give the first offer.
test.each([
  ["1080p", ["720p", "4K"], "4K"],
  ["4K", ["720p", "1080p"], "1080p"],
  ["2K", ["1.5K", "4K"], "1.5K"],
  ["1080p", [], "1080p"],
  [undefined, [], "720p"],
  [undefined, ["1080p", "480p"], "1080p"],
  ["huge", ["4K", "720p"], "4K"],
  ["720p", ["small", "large"], "small"],
])("%s asked of %j gives %s", (asked, offered, fitted) => {
  expect(fitResolution(asked, offered, "720p")).toBe(fitted);
});

const unknown = { kind: "unknown" } as const;

test("a take's parameters are what its model offers", () => {
  // Nothing here declares sound, so the audio asked for is turned off, and the voice is dropped
  // from a clip.
  const silent = mediaModel("video", "x/y", unknown, { durations: [4, 6, 8], ratios: ["9:16"] });
  expect(normalizeParams(silent, { ratio: "16:9", audio: true, voiceId: "x" })).toEqual({
    ratio: "9:16",
    resolution: "720p",
    durationSec: 4,
    audio: false,
  });
  const loud = mediaModel("video", "heygen/heygen-video-1", unknown);
  // No lengths are listed, so 7 seconds stay as asked.
  expect(normalizeParams(loud, { durationSec: 7 })).toMatchObject({ durationSec: 7, audio: true });
  expect(normalizeParams(mediaModel("image", "x/y", unknown), { durationSec: 7 })).toEqual({
    ratio: "1:1",
    resolution: "1K",
  });
  expect(normalizeParams(mediaModel("music", "x/y", unknown), { durationSec: 7 })).toEqual({});
  // A voice's name stands in for the id when no id is given.
  expect(normalizeParams(mediaModel("voice", "x/y", unknown), { voiceName: "Sarah" })).toEqual({
    voiceId: "Sarah",
    voiceName: "Sarah",
  });
});
