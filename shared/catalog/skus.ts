import { readablePrice } from "../price.ts";
import type { Published } from "./types.ts";

/**
 * Video models publish their prices as a list of names such as "cents_per_second_with_audio_1080p". A name's
 * words tell what one amount pays for and to which clips it applies.
 */

type Unit =
  | "second"
  | "cent-second"
  | "token"
  | "input-image"
  | "cent-image-input"
  | "reference-image"
  | "cent-minimum";

type ClipMode = "text" | "image" | "reference";

interface Qualifiers {
  mode?: ClipMode;
  audio?: boolean;
  /** In lower case. */
  resolution?: string;
  /** Only of clips longer than `LONG_SEC`. */
  long?: true;
  /** The price of an input that the desk never sends. */
  unsent?: true;
  /** A word is new: nobody knows to which clips the price applies. */
  unclear?: true;
}

export interface SkuName extends Qualifiers {
  name: string;
  unit: Unit;
}

interface ReadSku extends SkuName {
  amount: number;
}

export interface SkuList {
  skus: ReadSku[];
  unreadable: string[];
}

/** What is known of a clip that is to be priced. */
export interface SkuAsk {
  mode: ClipMode;
  audio: boolean;
  resolution: string;
  durationSec: number;
  tokens: number;
  /** Frames and loose references. */
  inputImages: number;
  references: number;
}

/** A phrase as its words, with what it means. Names are read for every price, so phrases are split once. */
const phrases = <Meaning>(table: readonly (readonly [phrase: string, meaning: Meaning])[]) =>
  table.map(([phrase, meaning]) => ({ phrase: phrase.split("_"), meaning }));

/** In the order in which they are tried: a phrase comes before those that it contains. */
const UNITS = phrases<Unit>([
  ["cents_per_video_output_second", "cent-second"],
  ["cents_per_second_output", "cent-second"],
  ["cents_per_second", "cent-second"],
  ["cents_per_image_input", "cent-image-input"],
  ["reference_input_images", "input-image"],
  ["minimum_cents_per_generation", "cent-minimum"],
  ["duration_seconds", "second"],
  ["video_tokens", "token"],
  ["reference_images", "reference-image"],
]);

const QUALIFIERS = phrases<Qualifiers>([
  ["text_to_video", { mode: "text" }],
  ["image_to_video", { mode: "image" }],
  ["reference", { mode: "reference" }],
  ["with_audio", { audio: true }],
  ["without_audio", { audio: false }],
  ["with_video_input", { unsent: true }],
  ["video_continuation", { unsent: true }],
  ["long", { long: true }],
]);

const LONG_SEC = 15;

const RESOLUTION = /^(\d+p|\d+(\.\d+)?k)$/;

const standsAt = (phrase: readonly string[], words: readonly string[], place: number): boolean =>
  phrase.every((word, i) => words[place + i] === word);

/** A second resolution contradicts the first even when it repeats it. */
const contradicts = (a: Qualifiers, b: Qualifiers): boolean =>
  (a.resolution !== undefined && b.resolution !== undefined) ||
  (a.mode !== undefined && b.mode !== undefined && a.mode !== b.mode) ||
  (a.audio !== undefined && b.audio !== undefined && a.audio !== b.audio);

/** What the first words say, and how many they are. */
function firstMeaning(words: readonly string[]): [length: number, meaning: Qualifiers] | undefined {
  const [word] = words;
  if (word !== undefined && RESOLUTION.test(word)) return [1, { resolution: word }];
  const found = QUALIFIERS.find(({ phrase }) => standsAt(phrase, words, 0));
  return found && [found.phrase.length, found.meaning];
}

const NEW_WORD: [length: number, meaning: Qualifiers] = [1, { unclear: true }];

/** Undefined: the words contradict each other. */
function qualify(words: readonly string[], read: Qualifiers = {}): Qualifiers | undefined {
  if (words.length === 0) return read;
  const [length, meaning] = firstMeaning(words) ?? NEW_WORD;
  if (contradicts(read, meaning)) return undefined;
  return qualify(words.slice(length), { ...read, ...meaning });
}

/** What the amount pays for, and the other words. */
function unitIn(words: readonly string[]): [unit: Unit, others: string[]] | undefined {
  for (const { phrase, meaning } of UNITS) {
    const place = words.findIndex((_, i) => standsAt(phrase, words, i));
    if (place >= 0) return [meaning, words.toSpliced(place, phrase.length)];
  }
  return undefined;
}

export function readSkuName(name: string): SkuName | undefined {
  const words = name
    .toLowerCase()
    .split("_")
    .filter((word) => word !== "");
  const [unit, others] = unitIn(words) ?? [];
  // An amount can't pay for two things.
  if (!unit || !others || unitIn(others)) return undefined;
  const qualifiers = qualify(others);
  return qualifiers && { name, unit, ...qualifiers };
}

export function readVideoSkus(skus: Readonly<Record<string, Published>>): SkuList {
  const list: SkuList = { skus: [], unreadable: [] };
  for (const [name, published] of Object.entries(skus)) {
    const read = readSkuName(name);
    const amount = readablePrice(published);
    if (read && amount !== undefined) list.skus.push({ ...read, amount });
    else list.unreadable.push(name);
  }
  return list;
}

/** Whether the model prices clips with sound, and so makes them. */
export const pricesSound = (skus: Readonly<Record<string, Published>>): boolean =>
  readVideoSkus(skus).skus.some((sku) => sku.audio === true && !sku.unsent);

const applies = (sku: ReadSku, ask: SkuAsk): boolean =>
  !sku.unsent &&
  (!sku.long || ask.durationSec > LONG_SEC) &&
  (sku.mode ?? ask.mode) === ask.mode &&
  (sku.audio ?? ask.audio) === ask.audio &&
  (sku.resolution ?? ask.resolution.toLowerCase()) === ask.resolution.toLowerCase();

const NAMED = ["mode", "audio", "resolution", "long"] as const;

const named = (sku: ReadSku) => NAMED.filter((qualifier) => sku[qualifier] !== undefined);

/** Whether `a` names all that `b` names, and more. */
const narrower = (a: ReadSku, b: ReadSku): boolean =>
  named(a).length > named(b).length && named(b).every((qualifier) => a[qualifier] !== undefined);

/** The narrowest names govern, except those that only repeat the amount of every broader one. */
function governing(kept: readonly ReadSku[]): readonly ReadSku[] {
  const narrowest = kept.filter((sku) => !kept.some((other) => narrower(other, sku)));
  const telling = narrowest.filter((sku) => {
    const broader = kept.filter((other) => narrower(sku, other));
    return broader.length === 0 || broader.some(({ amount }) => amount !== sku.amount);
  });
  return telling.length > 0 ? telling : narrowest;
}

/** What one unit costs. Of several amounts that may be meant the dearest counts, so that a price is never too low. */
function unitPrice(list: SkuList, unit: Unit, ask: SkuAsk): number | null {
  const kept = list.skus.filter((sku) => sku.unit === unit && applies(sku, ask));
  const unclear = kept.filter((sku) => sku.unclear);
  const meant = [...governing(kept.filter((sku) => !sku.unclear)), ...unclear];
  return meant.length > 0 ? Math.max(...meant.map(({ amount }) => amount)) : null;
}

/** The clip's price in dollars, unrounded. A list that reads only in part prices nothing. */
export function priceTake(list: SkuList, ask: SkuAsk): number | null {
  if (list.unreadable.length > 0) return null;
  const price = (unit: Unit) => unitPrice(list, unit, ask);
  const perSecond = price("second");
  const perToken = price("token");
  const centsPerSecond = price("cent-second");
  const outputs = [
    ...(perSecond === null ? [] : [perSecond * ask.durationSec]),
    ...(perToken === null ? [] : [perToken * ask.tokens]),
    ...(centsPerSecond === null ? [] : [(centsPerSecond * ask.durationSec) / 100]),
  ];
  if (outputs.length === 0) return null;
  const inputs =
    (ask.inputImages * (price("cent-image-input") ?? 0)) / 100 +
    ask.inputImages * (price("input-image") ?? 0) +
    ask.references * (price("reference-image") ?? 0);
  return Math.max(Math.max(...outputs) + inputs, (price("cent-minimum") ?? 0) / 100);
}

/** The tokens that a clip of that size is billed as. It counts one frame more than its seconds hold. */
export const videoTokens = (
  width: number,
  height: number,
  seconds: number,
  framesPerSecond = 24,
): number => (width * height * (framesPerSecond * seconds + 1)) / 1024;
