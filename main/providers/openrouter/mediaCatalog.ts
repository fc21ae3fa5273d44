import { MUSIC_PRICES } from "../../../shared/catalog/prices.ts";
import { readableMediaModel } from "../../../shared/catalog/readable.ts";
import { pricesSound, readVideoSkus } from "../../../shared/catalog/skus.ts";
import type {
  FrameRole,
  ImageRates,
  MediaModel,
  MediaPricing,
  PictureField,
  Published,
} from "../../../shared/catalog/types.ts";
import { readablePrice } from "../../../shared/price.ts";
import { isRecord, own, same } from "../../../shared/values.ts";
import { type Fields, fieldsOf, num, objects, text, texts } from "../fields.ts";
import { identityOf, type Listing, readEndpoints, readListings } from "./listings.ts";

/** OpenRouter's models for pictures, clips, voices and music, each priced as far as its price can be read. */

const UNKNOWN: MediaPricing = { kind: "unknown" };

/** An amount of another form stays, as one that does not read: without it the rest would look like the whole price. */
const published = (amount: unknown): Published => num(amount) ?? text(amount) ?? "";

/** What a picture's and a clip's listing say in the same way. */
function describedBy({ description, created }: Listing) {
  const words = text(description);
  const createdAt = num(created);
  return {
    ...(words !== undefined && { description: words }),
    ...(createdAt !== undefined && { createdAt }),
  };
}

/* Pictures */

const PICTURE = ["output_image"];
const REFERENCE: readonly unknown[] = ["input_image", "input_reference"];

/** A variant is a size with a rate of its own. Where the field says nothing of variants, any will do. */
const IMAGE_RATES: readonly {
  field: keyof ImageRates;
  billables: readonly unknown[];
  unit: string;
  variants?: RegExp;
}[] = [
  { field: "perImage", billables: PICTURE, unit: "image", variants: /^$/ },
  { field: "perImageHigh", billables: PICTURE, unit: "image", variants: /^(?!4k).+/i },
  { field: "perImage4K", billables: PICTURE, unit: "image", variants: /^4k/i },
  { field: "perOutputToken", billables: PICTURE, unit: "token" },
  { field: "perInput", billables: REFERENCE, unit: "image" },
  { field: "perInputToken", billables: REFERENCE, unit: "token" },
  { field: "perTextToken", billables: ["input_text"], unit: "token" },
];

/** Of several rates for one thing the dearest counts, and before all one that does not read. */
function dearest(amounts: readonly Published[]): Published | undefined {
  const rank = (amount: Published) => readablePrice(amount) ?? Number.POSITIVE_INFINITY;
  const highest = Math.max(...amounts.map(rank));
  return amounts.find((amount) => rank(amount) === highest);
}

/** A price by the megapixel says nothing of a reference whose size is not known: it counts as one that does not read. */
function countable(rate: Fields): Fields {
  const isCounted = rate.unit === "image" || rate.unit === "token";
  const isFree = readablePrice(rate.cost_usd) === 0;
  return isCounted || isFree || !REFERENCE.includes(rate.billable)
    ? rate
    : { ...rate, unit: "image", cost_usd: "" };
}

function imageRates(listed: readonly Fields[]): ImageRates {
  const counted = listed.map(countable);
  const rates: ImageRates = {};
  for (const { field, billables, unit, variants } of IMAGE_RATES) {
    const amount = dearest(
      counted
        .filter((rate) => billables.includes(rate.billable) && rate.unit === unit)
        .filter((rate) => !variants || variants.test(text(rate.variant) ?? ""))
        .map((rate) => published(rate.cost_usd)),
    );
    if (amount !== undefined) rates[field] = amount;
  }
  const { perImage = rates.perImageHigh } = rates;
  return { ...rates, ...(perImage !== undefined && { perImage }) };
}

function imagePricing(endpoints: readonly Fields[]): MediaPricing {
  const [rates, ...others] = endpoints
    .map(({ pricing }) => imageRates(objects(pricing)))
    .filter((each, i, all) => all.findIndex((one) => same(one, each)) === i);
  if (!rates) throw new Error("OpenRouter names nobody who serves this model.");
  return { kind: "image", ...rates, ...(others.length > 0 && { others }) };
}

/** A price that can't be read now stays as it was, and keeps no other model from the creator. */
async function readImagePricing(
  api: string,
  id: string,
  known: readonly MediaModel[],
): Promise<MediaPricing> {
  const read = async (): Promise<MediaPricing> =>
    imagePricing(await readEndpoints(api, "/images/models", id));
  const { pricing: last = UNKNOWN } = known.find(({ key }) => key === `openrouter:${id}`) ?? {};
  // The lists are kept for half a day: so long would one failure leave the model without a price.
  return read().catch(() => (last.kind === "unknown" ? read().catch(() => last) : last));
}

const PICTURE_FIELDS: readonly PictureField[] = ["aspect_ratio", "resolution"];

/** Their price depends on the quality by far more than on the size, and the service picks one where none is asked. */
const PRICED_BY_QUALITY = "openai/gpt-image-2.5-";

function imageModelOf(listing: Listing, pricing: MediaPricing): MediaModel {
  const parameters = fieldsOf(listing.supported_parameters);
  const valuesOf = (parameter: unknown) => texts(fieldsOf(parameter).values);
  const leavesOut = isRecord(listing.supported_parameters)
    ? PICTURE_FIELDS.filter((field) => parameters[field] == null)
    : [];
  const asksHigh =
    listing.id.startsWith(PRICED_BY_QUALITY) && valuesOf(parameters.quality)?.includes("high");
  return readableMediaModel({
    ...identityOf(listing),
    ...describedBy(listing),
    kind: "image",
    ratios: valuesOf(parameters.aspect_ratio)?.filter((ratio) => ratio !== "auto") ?? ["1:1"],
    resolutions: valuesOf(parameters.resolution) ?? ["1K"],
    maxReferences: num(fieldsOf(parameters.input_references).max) ?? 0,
    ...(leavesOut.length > 0 && { leavesOut }),
    ...(asksHigh && { quality: "high" }),
    pricing,
  });
}

/** These work on a picture that exists, or make no picture that a shot can use. */
const MAKES_NO_PICTURES = /layer|vector|upscale/;
const draws = ({ id }: Listing): boolean => !MAKES_NO_PICTURES.test(id);
const READS_AT_ONCE = 8;

/** `known`: the models as they were read before. */
export async function imageCatalog(
  api: string,
  known: readonly MediaModel[] = [],
): Promise<MediaModel[]> {
  const listings = await readListings(api, "/images/models", draws);
  const models: MediaModel[] = [];
  for (let from = 0; from < listings.length; from += READS_AT_ONCE) {
    const priced = listings
      .slice(from, from + READS_AT_ONCE)
      .map(async (listing) =>
        imageModelOf(listing, await readImagePricing(api, listing.id, known)),
      );
    models.push(...(await Promise.all(priced)));
  }
  return models;
}

/* Clips */

/** These work on a clip that exists. */
const MAKES_NO_CLIPS = /edit|upscale|avatar|aleph/;

/** A length of -1 leaves it to the model. */
const durationsOf = ({ supported_durations: durations }: Listing): number[] =>
  Array.isArray(durations) ? durations.filter((sec) => Number.isFinite(sec) && sec > 0) : [];

const makesTakes = (listing: Listing): boolean =>
  !MAKES_NO_CLIPS.test(listing.id) && durationsOf(listing).length > 0;

const skusOf = ({ pricing_skus: skus }: Listing): Record<string, Published> =>
  Object.fromEntries(
    Object.entries(fieldsOf(skus)).map(([name, amount]) => [name, published(amount)]),
  );

const makesSound = (listing: Listing): boolean =>
  typeof listing.generate_audio === "boolean"
    ? listing.generate_audio
    : pricesSound(skusOf(listing));

const VIDEO_REFERENCES_MAX = 4;

/** Models that take reference pictures without a price that says so. */
const TAKES_REFERENCES: readonly string[] = [
  "minimax/hailuo-3",
  "kwaivgi/kling-video-o1",
  "alibaba/wan-3.0",
  "alibaba/wan-2.7",
  "alibaba/happyhorse-1.0",
  "alibaba/happyhorse-1.1",
];

function videoReferences(listing: Listing): number {
  const takesThem =
    listing.id.startsWith("bytedance/seedance-") ||
    TAKES_REFERENCES.includes(listing.id) ||
    readVideoSkus(skusOf(listing)).skus.some(
      ({ unsent, mode, unit }) => !unsent && (mode === "reference" || unit === "reference-image"),
    );
  return takesThem ? VIDEO_REFERENCES_MAX : 0;
}

const isFrameRole = (frame: string): frame is FrameRole =>
  frame === "first_frame" || frame === "last_frame";

function videoModelOf(listing: Listing): MediaModel {
  const sizes = texts(listing.supported_sizes) ?? [];
  return readableMediaModel({
    ...identityOf(listing),
    ...describedBy(listing),
    kind: "video",
    ratios: texts(listing.supported_aspect_ratios) ?? ["16:9"],
    resolutions: texts(listing.supported_resolutions) ?? ["720p"],
    durations: durationsOf(listing),
    frames: (texts(listing.supported_frame_images) ?? []).filter(isFrameRole),
    ...(sizes.length > 0 && { sizes }),
    maxReferences: videoReferences(listing),
    ...(makesSound(listing) && { audio: true }),
    // A recording can drive the clip.
    ...(texts(listing.allowed_passthrough_parameters)?.includes("audio") && { audioIn: true }),
    pricing: { kind: "video-skus", skus: skusOf(listing) },
  });
}

export const videoCatalog = async (api: string): Promise<MediaModel[]> =>
  (await readListings(api, "/videos/models", makesTakes)).map(videoModelOf);

/* Voices and music */

const voicesOf = ({ supported_voices: voices }: Listing): string[] => texts(voices) ?? [];
const speaks = (listing: Listing): boolean => voicesOf(listing).length > 0;

function voiceModelOf(listing: Listing): MediaModel {
  const { prompt, completion } = fieldsOf(listing.pricing);
  // Billed by the token, recordings too: how many a line comes to is not known.
  const isByToken = completion != null && readablePrice(completion) !== 0;
  const perCharacter = isByToken ? undefined : readablePrice(prompt);
  return {
    ...identityOf(listing),
    kind: "voice",
    ratios: [],
    resolutions: [],
    voices: voicesOf(listing),
    pricing:
      perCharacter === undefined
        ? UNKNOWN
        : { kind: "voice", perThousandChars: perCharacter * 1000 },
  };
}

export const speechCatalog = async (api: string): Promise<MediaModel[]> =>
  (await readListings(api, "/models?output_modalities=speech", speaks)).map(voiceModelOf);

/** Only the pieces whose price is known: the listings name none. */
export const musicCatalog = async (api: string): Promise<MediaModel[]> =>
  (await readListings(api, "/models?output_modalities=all")).flatMap((listing) => {
    const cited = own(MUSIC_PRICES, listing.id);
    if (!cited) return [];
    const pricing = { kind: "music", perClip: cited.perClip } as const;
    return [{ ...identityOf(listing), kind: "music", ratios: [], resolutions: [], pricing }];
  });
