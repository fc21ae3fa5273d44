import { modelRef } from "./names.ts";
import type { MediaModel, TextModel } from "./types.ts";

/** Whether a model is not offered now, so that it has no price. Before OpenRouter's list was read, nobody knows. */
export function isGone(
  listed: readonly Pick<MediaModel | TextModel, "key" | "provider">[],
  key: string,
): boolean {
  const isRead = listed.some(({ provider }) => provider === "openrouter");
  const isListed = listed.some((model) => model.key === key);
  return !isListed && (isRead || modelRef(key).provider !== "openrouter");
}
