/*
 * Supplies models by looking up declared ones or filling in a minimal record around an id. What a
 * caller passes in "more" is spread last and so replaces the defaults.
 */
import { DIRECT_MODELS } from "./entries.ts";
import { modelRef } from "./names.ts";
import { providerSpec } from "./providers.ts";
import type { MediaModel, MediaPricing, TextModel } from "./types.ts";

/** Models for tests, and for the stand-in services. */

export function declaredModel(key: string): MediaModel {
  const model = DIRECT_MODELS.find((entry) => entry.key === key);
  // The constants below are looked up at import, so a missing key stops whatever imports this
  // module.
  if (!model) throw new Error(`No declared model ${key}`);
  return model;
}

export const seedance = declaredModel("byteplus:dreamina-seedance-2-5-260628");
export const seedream = declaredModel("byteplus:dola-seedream-5-0-pro-260628");

/**
 * The key follows the provider in "more", so the two agree unless a caller passes a key of its
 * own.
 */
export const mediaModel = (
  kind: MediaModel["kind"],
  id: string,
  pricing: MediaPricing,
  more: Partial<MediaModel> = {},
): MediaModel => ({
  key: `${more.provider ?? "openrouter"}:${id}`,
  provider: "openrouter",
  id,
  label: id,
  vendor: "",
  kind,
  ratios: [],
  resolutions: [],
  pricing,
  ...more,
});

export function textModel(key: string, more: Partial<TextModel> = {}): TextModel {
  const { provider, model } = modelRef(key);
  return { key, provider: providerSpec(provider).id, id: model, label: model, vendor: "", ...more };
}
