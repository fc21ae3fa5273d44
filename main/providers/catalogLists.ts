import {
  DECLARED_TEXT_MODELS,
  DIRECT_MODELS,
  FEATURED_IMAGE,
  FEATURED_TEXT,
  FEATURED_VIDEO,
} from "../../shared/catalog/entries.ts";
import { providerOffered } from "../../shared/catalog/providers.ts";
import { withProviderRates, withTwinPrices } from "../../shared/catalog/textRates.ts";
import type { Catalog, MediaModel, TextModel, TextRates } from "../../shared/catalog/types.ts";
import { own } from "../../shared/values.ts";

/** The catalog's lists: OpenRouter's models in the order in which a creator sees them, with those that the build brings. */

/** For the listed models, which bring none. */
const TAGS: Readonly<Record<string, string[]>> = {
  "bytedance/seedance-2.5": ["native audio", "30 s"],
  "google/veo-3.1": ["native audio", "4K"],
  "kwaivgi/kling-v3.0-pro": ["motion"],
  "alibaba/wan-3.0": ["1080p", "value"],
  "minimax/hailuo-3": ["2K"],
  "google/gemini-3.1-flash-image": ["14 refs", "fast"],
  "google/gemini-3-pro-image": ["4K"],
  "bytedance-seed/seedream-5-0-pro": ["references"],
};

function tagged(model: MediaModel): MediaModel {
  const tags = model.tags ?? own(TAGS, model.id);
  return tags ? { ...model, tags } : model;
}

/** Featured models first, the others newest first. */
function ranked<Model extends { id: string; createdAt?: number }>(
  models: readonly Model[],
  featured: readonly string[],
): Model[] {
  const places = new Map(featured.map((id, place) => [id, place]));
  const placeOf = ({ id }: Model) => places.get(id) ?? featured.length;
  return [...models].sort(
    (a, b) => placeOf(a) - placeOf(b) || (b.createdAt ?? 0) - (a.createdAt ?? 0),
  );
}

const direct = (kind: MediaModel["kind"], previews = false) =>
  DIRECT_MODELS.filter((model) => model.kind === kind && providerOffered(model.provider, previews));

export const NEVER = new Date(0).toISOString();

/** What there is before anything was fetched. */
export const STARTING_CATALOG: Catalog = {
  image: direct("image"),
  video: direct("video"),
  voice: direct("voice"),
  music: [],
  text: [...DECLARED_TEXT_MODELS],
  fetchedAt: NEVER,
  offline: true,
};

/** OpenRouter's lists as they were fetched. */
export type FetchedLists = Pick<Catalog, "image" | "video" | "voice" | "music" | "text">;

export const composed = (lists: FetchedLists, fetchedAt: string): Catalog => ({
  image: [...direct("image"), ...ranked(lists.image, FEATURED_IMAGE).map(tagged)],
  video: [...direct("video"), ...ranked(lists.video, FEATURED_VIDEO).map(tagged)],
  voice: [...direct("voice"), ...lists.voice],
  music: lists.music,
  text: ranked(lists.text, FEATURED_TEXT),
  fetchedAt,
  textOnly: true,
  videoRead: true,
  audioRead: true,
});

export const onOpenRouter = ({ provider }: Pick<TextModel, "provider">): boolean =>
  provider === "openrouter";

export interface Overlay {
  /** What a writer's providers charge; nothing when that is not read yet. */
  ratesOf(model: TextModel): TextRates | null | undefined;
  previews: boolean;
  /** The keys of the models that are kept out. */
  held: ReadonlySet<string>;
}

/** A cached catalog as it reads now: the build's own models in place of those that an earlier one may have left. */
export function overlaid(cached: Catalog, { ratesOf, previews, held }: Overlay): Catalog {
  const offered = (kind: "image" | "video") =>
    [...direct(kind, previews), ...cached[kind].filter(onOpenRouter)].filter(
      ({ key }) => !held.has(key),
    );
  const writers = cached.text.filter(onOpenRouter).map((model): TextModel => {
    const rates = ratesOf(model);
    return rates === undefined ? { ...model, pricedBy: "list" } : withProviderRates(model, rates);
  });
  return {
    ...cached,
    image: offered("image"),
    video: offered("video"),
    voice: [...direct("voice", previews), ...cached.voice.filter(onOpenRouter)],
    music: cached.music.filter(onOpenRouter),
    text: [...withTwinPrices(DECLARED_TEXT_MODELS, writers), ...writers],
  };
}
