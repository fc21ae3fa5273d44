/*
 * Reads a kept catalog file and decides whether it can be used. Rules that mirror the catalog's
 * types check the parsed value; if the picture, clip, voice or text list fails them, the whole
 * file counts as none. What passes goes model by model through readableMediaModel or
 * readableTextModel. Music and the time are judged apart, so that their lack leaves the other
 * lists usable.
 */
import { readableMediaModel } from "../../shared/catalog/readable.ts";
import { readableTextModel } from "../../shared/catalog/textRates.ts";
import type {
  Catalog,
  ImageRates,
  MediaModel,
  MediaPricing,
  PriceTier,
  TextModel,
} from "../../shared/catalog/types.ts";
import {
  anyNumber,
  anyText,
  either,
  fits,
  flag,
  listOf,
  maybe,
  open,
  pick,
  type RulesOf,
  tableOf,
} from "../../shared/rules.ts";
import { readJson } from "../store/recordFiles.ts";
import { NEVER } from "./catalogLists.ts";

/** The catalog that a profile has kept. A damaged one counts as none: a model without its prices can't be worked with. */

const texts = listOf(anyText);
/**
 * A price may be a number or text. The rule looks at the type only: "-1" passes here and is left
 * to the readable functions.
 */
const published = either([anyNumber, anyText]);

/**
 * Shared by an image price and by each entry of its others, which therefore can't hold others of
 * their own.
 */
const imageRates = {
  perImage: maybe(published),
  perImageHigh: maybe(published),
  perImage4K: maybe(published),
  perOutputToken: maybe(published),
  perInput: maybe(published),
  perInputToken: maybe(published),
  perTextToken: maybe(published),
} satisfies RulesOf<ImageRates>;

/**
 * The type asks for one entry per kind of price, so a kind added to MediaPricing does not compile
 * until its amounts are described here.
 */
const PRICINGS: {
  [Kind in MediaPricing["kind"]]: RulesOf<Omit<Extract<MediaPricing, { kind: Kind }>, "kind">>;
} = {
  "video-skus": { skus: tableOf(published) },
  "per-second": { byResolution: tableOf(published) },
  image: { ...imageRates, others: maybe(listOf(open(imageRates))) },
  voice: { perThousandChars: published },
  "speech-to-speech": { perMinute: published },
  music: { perClip: published },
  unknown: {},
};
/**
 * Ties each kind to its own amounts: a price of kind "video-skus" without skus fits none of the
 * rules, and with it the whole cache fails.
 */
const pricing = either(
  Object.entries(PRICINGS).map(([kind, amounts]) => open({ kind: pick([kind]), ...amounts })),
);

const identity = { key: anyText, provider: anyText, id: anyText, label: anyText, vendor: anyText };

/**
 * Here and below, satisfies holds the rules against the type, so that the two can't drift apart
 * unnoticed.
 */
const mediaModel = open({
  ...identity,
  kind: pick(["image", "video", "voice", "music"]),
  description: maybe(anyText),
  ratios: texts,
  resolutions: texts,
  durations: maybe(listOf(anyNumber)),
  frames: maybe(texts),
  sizes: maybe(texts),
  framesSetRatio: maybe(flag),
  maxReferences: maybe(anyNumber),
  leavesOut: maybe(texts),
  quality: maybe(pick(["high"])),
  audio: maybe(flag),
  audioIn: maybe(flag),
  voices: maybe(texts),
  pricing,
  tags: maybe(texts),
  createdAt: maybe(anyNumber),
} satisfies RulesOf<MediaModel>);

const priceTier = open({
  fromTokens: anyNumber,
  priceIn: published,
  priceOut: published,
} satisfies RulesOf<PriceTier>);

const textModel = open({
  ...identity,
  context: maybe(anyNumber),
  aliasOf: maybe(anyText),
  pricedBy: maybe(pick(["list", "providers"])),
  twin: maybe(anyText),
  local: maybe(flag),
  runsAt: maybe(anyText),
  priceIn: maybe(published),
  priceOut: maybe(published),
  priceCached: maybe(published),
  priceRequest: maybe(published),
  priceTiers: maybe(listOf(priceTier)),
} satisfies RulesOf<TextModel>);

const media = listOf(mediaModel);
/**
 * Music is left out on purpose: were it required, a cache without it would lose its other lists
 * too.
 */
const lists = open({ image: media, video: media, voice: media, text: listOf(textModel) });

const isMedia = (value: unknown): value is MediaModel[] => fits(media, value);
const holdsLists = (
  value: unknown,
): value is Omit<Catalog, "music" | "fetchedAt"> & { music?: unknown; fetchedAt?: unknown } =>
  fits(lists, value);

/** A cache without music or without a time is of use until the lists are fetched again. */
export function cachedIn(file: string): Catalog | null {
  const cached = readJson(file);
  if (!holdsLists(cached)) return null;
  const { image, video, voice, music, text, fetchedAt } = cached;
  // Without music the time is set to NEVER even if the file has one, so the lists look old enough
  // to be fetched again.
  const hasMusic = isMedia(music);
  return {
    ...cached,
    image: image.map(readableMediaModel),
    video: video.map(readableMediaModel),
    voice: voice.map(readableMediaModel),
    music: hasMusic ? music.map(readableMediaModel) : [],
    text: text.map(readableTextModel),
    fetchedAt: hasMusic && typeof fetchedAt === "string" ? fetchedAt : NEVER,
  };
}
