/*
 * Reads a picture from the creator's disk and answers its bytes and size, or a refusal with a code
 * and words. The checks go from cheap to costly: the path, the file's kind and size, its bytes,
 * and last its shape against the show's format.
 */
import { readFile, stat } from "node:fs/promises";
import { extname, isAbsolute } from "node:path";
import { inflateSync } from "node:zlib";
import { ratioValue } from "../../shared/catalog/sizes.ts";
import type { HandlerResult } from "../../shared/handlerResult.ts";
import { type PictureSize, pictureKind, pictureSize } from "../../shared/pictureHeader.ts";
import type { Show } from "../../shared/records.ts";
import { FORMATS, letterboxOf } from "../../shared/show/formats.ts";
import {
  fitsFrame,
  MOST_PICTURE_BYTES,
  OWN_PICTURE_EXTENSIONS,
  shapeOf,
} from "../../shared/takes/ownPictures.ts";
import { tm } from "../strings/lookup.ts";

/** Takes a picture that the creator made: a whole one, in the shape that the show is filmed in. */

export interface OwnPicture extends Pick<PictureSize, "type" | "width" | "height"> {
  data: Uint8Array;
}

const refused = (code: "type" | "unreadable" | "shape", message: string) =>
  ({ ok: false, code, message }) as const;

export async function readOwnPicture(
  source: string,
  show: Pick<Show, "format" | "frame">,
): Promise<HandlerResult<OwnPicture>> {
  // The extension only opens the door and is compared in lower case; the type that is answered
  // comes from the bytes.
  const isPicture = Object.hasOwn(OWN_PICTURE_EXTENSIONS, extname(source).toLowerCase());
  if (!isAbsolute(source) || !isPicture) return refused("type", tm("show.ownPictureType"));

  let data: Uint8Array;
  try {
    const found = await stat(source);
    if (!found.isFile()) return refused("unreadable", tm("show.ownPictureUnreadable"));
    // Asked before reading, so that a huge file is never loaded into memory.
    if (found.size > MOST_PICTURE_BYTES) {
      return refused("unreadable", tm("show.ownPictureTooLarge"));
    }
    data = await readFile(source);
  } catch {
    return refused("unreadable", tm("show.ownPictureUnreadable"));
  }

  // With `maxOutputLength`, zlib throws instead of unpacking more than the limit, however small
  // the packed data is.
  const size = pictureSize(data, (parts, limit) =>
    inflateSync(Buffer.concat(parts), { maxOutputLength: limit }),
  );
  if (!size) {
    // Bytes of a known kind without a size are a damaged picture; others are no picture that is
    // taken.
    return pictureKind(data)
      ? refused("unreadable", tm("show.ownPictureDamaged"))
      : refused("type", tm("show.ownPictureType"));
  }
  const { type, width, height } = size;
  if (!fitsFrame(width, height, show.format)) {
    const frame = FORMATS[show.format].ratio;
    // Cropped at its sides, a wide picture would lose its top and bottom to the film's own bars, too.
    const takesBars = letterboxOf(show) && width / height > (ratioValue(frame) ?? 0);
    // At 478 by 200 the ratio is 2.39, above the 1.78 of 16:9, so a film with bars gets the advice
    // for wide pictures.
    const message = takesBars ? "show.ownPictureWide" : "show.ownPictureShape";
    return refused("shape", tm(message, { shape: shapeOf(width, height), frame }));
  }
  return { ok: true, data, type, width, height };
}
