import { ratioValue } from "../catalog/sizes.ts";
import type { FormatId, Take } from "../records.ts";
import { FORMATS } from "../show/formats.ts";

/** The pictures that the creator brings: takes at no cost. */

/** Their folder under media. */
export const OWN_PICTURE_FOLDER = "own";
/** Larger ones come from no service, and are not taken: in a show from anybody they would fill the memory. */
export const MOST_PICTURE_BYTES = 64 * 1024 * 1024;
/** The header that tells a picture's size, by the extension of its file. */
export const OWN_PICTURE_EXTENSIONS: Readonly<Record<string, "png" | "jpeg" | "webp">> = {
  ".png": "png",
  ".jpg": "jpeg",
  ".jpeg": "jpeg",
  ".webp": "webp",
};

export const isOwnPicture = (take: Take): boolean => take.origin === "own";

export const ownPictureTake = (picture: {
  id: string;
  path: string;
  mediaType: string;
  /** The name of the file that the creator picked. */
  name: string;
  format: FormatId;
  productionId: string;
  shotId: string;
  use: "picture" | "last";
  at: string;
}): Take => ({
  id: picture.id,
  kind: "image",
  origin: "own",
  model: "",
  modelLabel: "",
  prompt: "",
  presets: {},
  params: { ratio: FORMATS[picture.format].ratio },
  references: [],
  status: "succeeded",
  output: { path: picture.path, mediaType: picture.mediaType },
  estimateUsd: 0,
  links: { productionId: picture.productionId, shotId: picture.shotId, role: picture.use },
  caption: picture.name,
  createdAt: picture.at,
  finishedAt: picture.at,
});

const isNear = (value: number, ratio: string, tolerance: number): boolean => {
  const wanted = ratioValue(ratio) ?? 0;
  return Math.abs(value - wanted) <= wanted * tolerance;
};

/** How far a picture's shape may be from its frame's. */
const OWN_SHAPE_TOLERANCE = 0.03;

export const fitsFrame = (width: number, height: number, format: FormatId): boolean =>
  width > 0 && height > 0 && isNear(width / height, FORMATS[format].ratio, OWN_SHAPE_TOLERANCE);

const SHAPES = "1:1 4:3 3:4 3:2 2:3 5:4 4:5 16:9 9:16 16:10 21:9 2:1 1:2".split(" ");

/** How a picture's shape is named to the creator: 16:9, or 1:1.6 where it has no name. */
export function shapeOf(width: number, height: number): string {
  const ratio = width / height;
  const known = SHAPES.find((shape) => isNear(ratio, shape, 0.01));
  const long = (value: number) => String(Math.round(value * 100) / 100);
  return known ?? (ratio >= 1 ? `${long(ratio)}:1` : `1:${long(1 / ratio)}`);
}
