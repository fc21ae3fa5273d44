/*
 * Builds a larger catalog for tests on top of the small one from the takes fixture. Image and
 * video lists are the small set with vendors filled in, then the direct models of that kind, then
 * seven made-up ones; the text list is replaced outright.
 */
import { DIRECT_MODELS } from "../../../shared/catalog/entries.ts";
import { mediaModel, textModel } from "../../../shared/catalog/fixtures.ts";
import type { Catalog, MediaModel } from "../../../shared/catalog/types.ts";
import { catalog as few } from "../../takes/takes.fixture.ts";

/** As many models as a creator has to choose from. */

const VENDORS: readonly (readonly [id: string, vendor: string])[] = [
  ["openai/", "OpenAI"],
  ["google/", "Google"],
  ["bytedance", "ByteDance"],
  ["minimax/", "MiniMax"],
  ["alibaba/", "Alibaba"],
  ["heygen/", "HeyGen"],
];
/**
 * Takes the vendor from the first prefix that the model's id starts with, replacing any vendor it
 * already had.
 */
const withVendor = (model: MediaModel): MediaModel => ({
  ...model,
  vendor: VENDORS.find(([id]) => model.id.startsWith(id))?.[1] ?? "",
});

const MAKERS = ["Aster", "Birch", "Cove", "Dune", "Ember", "Fjord", "Grove"];
/**
 * The order of the spreads matters: fields of `like` win over those from `mediaModel`, and the
 * key, vendor and label come last so that the copies stay distinct. For Birch and image these are
 * `openrouter:birch/image-2`, "Birch" and "Birch Still 2". An undefined `like` adds nothing.
 */
const more = (kind: "image" | "video", like: MediaModel | undefined): MediaModel[] =>
  MAKERS.map((vendor, place) => ({
    ...mediaModel(
      kind,
      `${vendor.toLowerCase()}/${kind}-2`,
      kind === "image"
        ? { kind, perImage: 0.02 + place / 100 }
        : { kind: "per-second", byResolution: { "720p": 0.05 + place / 50 } },
    ),
    ...like,
    key: `openrouter:${vendor.toLowerCase()}/${kind}-2`,
    vendor,
    label: `${vendor} ${kind === "image" ? "Still" : "Motion"} 2`,
  }));

/**
 * `few` is spread first so that the three lists below replace its own, while whatever else it
 * holds is kept. Its first image and video models serve as patterns for the made-up ones.
 */
export const catalog: Catalog = {
  ...few,
  image: [
    ...few.image.map(withVendor),
    ...DIRECT_MODELS.filter(({ kind }) => kind === "image"),
    ...more("image", few.image[0]),
  ],
  video: [
    ...few.video.map(withVendor),
    ...DIRECT_MODELS.filter(({ kind }) => kind === "video"),
    ...more("video", few.video[0]),
  ],
  text: [
    ["anthropic/claude-opus-5.5", "Claude Opus 5.5", "Anthropic"],
    ["anthropic/claude-sonnet-5.5", "Claude Sonnet 5.5", "Anthropic"],
    ["google/gemini-4-argon", "Gemini 4 Argon", "Google"],
  ].map(([id, label = "", vendor = ""]) =>
    textModel(`openrouter:${id}`, { label, vendor, priceIn: 0.000005, priceOut: 0.000025 }),
  ),
};
