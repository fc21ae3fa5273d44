/*
 * Builds two model catalogs in memory for tests of which models a crew's roles accept. The small
 * one holds a few invented models, several of which lack one trait that a role may ask for, such
 * as a price, sound or a first frame. The larger one adds the models named by the released crews
 * to it, with made-up prices and generous abilities. The exported keys name entries of the small
 * catalog.
 */
import { mediaModel, textModel } from "../catalog/fixtures.ts";
import { modelRef } from "../catalog/names.ts";
import type { Catalog, MediaModel } from "../catalog/types.ts";
import type { CrewRole } from "../records.ts";
import { CREWS } from "./crews.ts";

/** A catalog of few models, for tests of what a crew's roles may take. */

export const WRITER = "openrouter:maker/writer";
export const IMAGE = "openrouter:maker/image";
export const SPOKEN = "openrouter:maker/spoken";
export const SILENT = "openrouter:maker/silent";
/**
 * Both the image and the video list have an entry of this name, so one key tests a missing price
 * in either kind of role.
 */
export const UNPRICED = "openrouter:maker/unpriced";

/**
 * `more` is spread last, so an entry can replace the default frames and resolutions or bring its
 * own pricing.
 */
const clip = (id: string, more: Partial<MediaModel> = {}): MediaModel =>
  mediaModel(
    "video",
    id,
    { kind: "per-second", byResolution: { "480p": 0.05, "720p": 0.1, "1080p": 0.2 } },
    { frames: ["first_frame"], resolutions: ["720p"], ...more },
  );

/**
 * Text entries are given their full key, media entries only the model part after the provider.
 * Changing a trait here can alter which role a test sees refused.
 */
export const catalog: Catalog = {
  text: [
    textModel(WRITER, { priceIn: 0.000001, priceOut: 0.000002 }),
    textModel("openrouter:maker/half-priced", { priceIn: 0.000001 }),
    textModel("anthropic:writer", { priceIn: 0.000001, priceOut: 0.000002 }),
  ],
  image: [
    mediaModel("image", "maker/image", { kind: "image", perImage: 0.04 }, { maxReferences: 14 }),
    mediaModel("image", "maker/few", { kind: "image", perImage: 0.01 }, { maxReferences: 2 }),
    mediaModel("image", "maker/none", { kind: "image", perImage: 0.01 }),
    mediaModel("image", "maker/unpriced", { kind: "unknown" }, { maxReferences: 14 }),
    mediaModel(
      "image",
      "maker/square",
      { kind: "image", perImage: 0.01 },
      { maxReferences: 14, ratios: ["1:1"] },
    ),
  ],
  video: [
    clip("maker/spoken", { audio: true }),
    clip("maker/silent", { durations: [4, 6] }),
    clip("maker/unpriced", { pricing: { kind: "unknown" } }),
    clip("maker/frameless", { frames: [] }),
    clip("heygen/heygen-video-1", { resolutions: ["480p", "1080p"] }),
  ],
  voice: [],
  music: [],
  fetchedAt: "2026-01-01T00:00:00.000Z",
};

/**
 * A role that a crew leaves unset adds nothing, and the set keeps a model shared by several crews
 * or roles from being listed twice.
 */
const released = (...roles: CrewRole[]): string[] => [
  ...new Set(CREWS.flatMap(({ models }) => roles.flatMap((role) => models[role] ?? []))),
];

/** The same with every model of the released crews. */
export const releasedCatalog: Catalog = {
  ...catalog,
  text: [
    ...catalog.text,
    ...released("text").map((key) => textModel(key, { priceIn: 0.000005, priceOut: 0.000025 })),
  ],
  image: [
    ...catalog.image,
    ...released("image", "references").map((key) =>
      mediaModel(
        "image",
        modelRef(key).model,
        { kind: "image", perImage: 0.04 },
        { maxReferences: 14 },
      ),
    ),
  ],
  video: [
    ...catalog.video,
    ...released("video", "lines", "wides").map((key) =>
      clip(modelRef(key).model, { audio: true, resolutions: ["720p", "1080p"] }),
    ),
  ],
};
