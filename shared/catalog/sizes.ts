import { own } from "../values.ts";

/** What a resolution's name stands for in pixels. */

export interface Size {
  width: number;
  height: number;
}

/** "2K" is the 2560 × 1440 frame, and so smaller than "1.5K". */
const SHORT_SIDE: Readonly<Record<string, number>> = {
  "480p": 480,
  "512": 512,
  "720p": 720,
  "768p": 768,
  "1K": 1024,
  "1080p": 1080,
  "1.5K": 1536,
  "2K": 1440,
  "4K": 2160,
};

const WIDE = 16 / 9;

export const shortSideOf = (resolution: string): number | undefined => own(SHORT_SIDE, resolution);

/** The pixels of a 16:9 frame of that resolution. */
export function areaOf(resolution: string): number {
  const short = shortSideOf(resolution) ?? 720;
  return Math.round(short * WIDE) * short;
}

const RATIO = /^\s*(\d+(?:\.\d+)?)\s*:\s*(\d+(?:\.\d+)?)\s*$/;
const SIZE = /^\s*(\d+)\s*[x×]\s*(\d+)\s*$/;

function sides(text: string, form: RegExp): Size | undefined {
  const [, width, height] = (form.exec(text) ?? []).map(Number);
  return width && height ? { width, height } : undefined;
}

/** Width over height: "16:9" is 1.78. "adaptive" has no value of its own. */
export function ratioValue(ratio: string): number | undefined {
  const shape = sides(ratio, RATIO);
  return shape && shape.width / shape.height;
}

export const sizeOf = (size: string): Size | undefined => sides(size, SIZE);

const area = ({ width, height }: Size): number => width * height;

/** How far apart two amounts are as a factor, whichever is larger. */
const apart = (a: number, b: number): number => Math.abs(Math.log(a / b));

/** The first of the items with the least of an amount. */
const least = <T>(items: readonly T[], amountOf: (item: T) => number): T | undefined =>
  items.reduce<T | undefined>(
    (best, item) => (best === undefined || amountOf(item) < amountOf(best) ? item : best),
    undefined,
  );

/** Those of a model's listed sizes that are the given one of its resolutions. */
export function sizesAt(
  resolution: string,
  sizes: readonly string[],
  resolutions: readonly string[],
): Size[] {
  const classes = resolutions.length > 0 ? resolutions : [resolution];
  const classOf = (size: Size): string | undefined =>
    classes.find((name) => shortSideOf(name) === Math.min(size.width, size.height)) ??
    least(classes, (name) => apart(area(size), areaOf(name)));
  return sizes.flatMap((text) => {
    const size = sizeOf(text);
    return size && classOf(size) === resolution ? [size] : [];
  });
}

const SAME_SHAPE = 0.03;

/** The size of a picture or clip: a listed one of that shape, else the resolution's area laid out at the ratio. */
export function dimensions(
  resolution: string,
  ratio: string,
  sizes: readonly string[] = [],
  resolutions: readonly string[] = [],
): Size {
  const shape = ratioValue(ratio) ?? WIDE;
  const fitting = sizesAt(resolution, sizes, resolutions).filter(
    ({ width, height }) => apart(width / height, shape) < SAME_SHAPE,
  );
  const pixels = areaOf(resolution);
  return (
    least(fitting, (size) => -area(size)) ?? {
      width: Math.round(Math.sqrt(pixels * shape)),
      height: Math.round(Math.sqrt(pixels / shape)),
    }
  );
}

/** Clips are coded, and billed, in blocks of 16 pixels. */
export const inBlocks = (side: number): number => Math.ceil(side / 16) * 16;

/** The largest size that a clip of that resolution can come in. */
export function largestDimensions(
  resolution: string,
  sizes: readonly string[] = [],
  resolutions: readonly string[] = [],
): Size {
  const listed = sizesAt(resolution, sizes, resolutions);
  return (
    least(listed, ({ width, height }) => -inBlocks(width) * inBlocks(height)) ??
    dimensions(resolution, "16:9")
  );
}
