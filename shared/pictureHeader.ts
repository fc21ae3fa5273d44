import { lettersAt, viewOf } from "./bytes.ts";

/**
 * Whether a file is a whole, sound PNG, JPEG or WebP picture, how large it is and which way up it is
 * shown, read from the file's own structure without decoding a pixel.
 */

export type PictureType = "png" | "jpeg" | "webp";

export interface PictureSize {
  type: PictureType;
  /** As shown: a picture that is turned a quarter has its stored sides swapped. */
  width: number;
  height: number;
  /** The EXIF orientation, 1 to 8. */
  orientation: number;
}

/** Inflates a zlib stream that comes in parts; throws when it is damaged or gives more than `limit` bytes. */
export type Inflate = (parts: readonly Uint8Array[], limit: number) => Uint8Array;

const PICTURE_MAX_SIDE = 16384;
const PNG_MAX_RAW = 256 * 1024 * 1024;
const PNG_SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10] as const;
export const PICTURE_MEDIA_TYPES = {
  png: "image/png",
  jpeg: "image/jpeg",
  webp: "image/webp",
} as const satisfies Record<PictureType, string>;

const PNG_COLOUR = new Map([
  [0, { channels: 1, depths: [1, 2, 4, 8, 16] }],
  [2, { channels: 3, depths: [8, 16] }],
  [3, { channels: 1, depths: [1, 2, 4, 8] }],
  [4, { channels: 2, depths: [8, 16] }],
  [6, { channels: 4, depths: [8, 16] }],
]);

/** The passes of an interlaced PNG: first column, first row, column step, row step. */
const ADAM7 = [
  [0, 0, 8, 8],
  [4, 0, 8, 8],
  [0, 4, 4, 8],
  [2, 0, 4, 4],
  [0, 2, 2, 4],
  [1, 0, 2, 2],
  [0, 1, 1, 2],
] as const;

const EXIF_MARK = "Exif\0\0";

const startsWith = (bytes: Uint8Array, start: readonly number[]): boolean =>
  start.every((byte, index) => bytes[index] === byte);

const isWebp = (bytes: Uint8Array): boolean =>
  bytes.length >= 12 && lettersAt(bytes, 0, 4) === "RIFF" && lettersAt(bytes, 8, 4) === "WEBP";

/** The kind of picture that a file claims to be, whole or not. */
export function pictureKind(bytes: Uint8Array): PictureType | null {
  if (startsWith(bytes, PNG_SIGNATURE)) return "png";
  if (startsWith(bytes, [0xff, 0xd8, 0xff])) return "jpeg";
  return isWebp(bytes) ? "webp" : null;
}

/** The size of a whole, sound picture; null for any other bytes, however malformed. */
export function pictureSize(bytes: Uint8Array, inflate: Inflate): PictureSize | null {
  try {
    if (startsWith(bytes, PNG_SIGNATURE)) return png(bytes, inflate);
    if (bytes.length >= 4 && startsWith(bytes, [0xff, 0xd8])) return jpeg(bytes);
    return isWebp(bytes) ? webp(bytes) : null;
  } catch {
    return null;
  }
}

function sized(
  type: PictureType,
  width: number,
  height: number,
  orientation: number,
): PictureSize | null {
  const fits = (side: number) => side >= 1 && side <= PICTURE_MAX_SIDE;
  if (!fits(width) || !fits(height)) return null;
  return orientation >= 5
    ? { type, width: height, height: width, orientation }
    : { type, width, height, orientation };
}

/** The orientation that a TIFF block names, with or without the mark that JPEG puts before it. */
function exifOrientation(block: Uint8Array): number {
  const tiff = lettersAt(block, 0, 6) === EXIF_MARK ? block.subarray(6) : block;
  if (tiff.length < 8) return 1;
  const order = lettersAt(tiff, 0, 2);
  if (order !== "II" && order !== "MM") return 1;
  const little = order === "II";
  const view = viewOf(tiff);
  if (view.getUint16(2, little) !== 42) return 1;
  const directory = view.getUint32(4, little);
  if (directory + 2 > tiff.length) return 1;
  const count = view.getUint16(directory, little);
  for (let index = 0; index < count; index++) {
    const entry = directory + 2 + index * 12;
    if (entry + 12 > tiff.length) return 1;
    if (view.getUint16(entry, little) !== 274 || view.getUint16(entry + 2, little) !== 3) continue;
    const value = view.getUint16(entry + 8, little);
    return value >= 1 && value <= 8 ? value : 1;
  }
  return 1;
}

interface PngHeader {
  width: number;
  height: number;
  colour: number;
  bitsPerPixel: number;
  interlaced: boolean;
}

function png(bytes: Uint8Array, inflate: Inflate): PictureSize | null {
  const view = viewOf(bytes);
  let header: PngHeader | null = null;
  let palette = false;
  let ended = false;
  let orientation = 1;
  const image: Uint8Array[] = [];
  for (let offset = 8; !ended && offset + 12 <= bytes.length; ) {
    const length = view.getUint32(offset);
    const end = offset + 12 + length;
    if (end > bytes.length) return null;
    if (crc32(bytes.subarray(offset + 4, end - 4)) !== view.getUint32(end - 4)) return null;
    const type = lettersAt(bytes, offset + 4, 4);
    const data = bytes.subarray(offset + 8, end - 4);
    if ((type === "IHDR") !== (header === null)) return null;
    if (type === "IHDR") {
      header = pngHeader(data);
      if (!header) return null;
    } else if (type === "PLTE") palette = true;
    else if (type === "eXIf") orientation = exifOrientation(data);
    else if (type === "IDAT") {
      if (header?.colour === 3 && !palette) return null;
      image.push(data);
    } else if (type === "IEND") ended = true;
    offset = end;
  }
  if (!header || !ended || image.length === 0) return null;
  const size = sized("png", header.width, header.height, orientation);
  return size && pngDataIsWhole(header, image, inflate) ? size : null;
}

function pngHeader(data: Uint8Array): PngHeader | null {
  if (data.length !== 13) return null;
  const view = viewOf(data);
  const [depth, colour, compression, filter, interlace] = data.subarray(8);
  const kind = PNG_COLOUR.get(colour ?? -1);
  if (depth === undefined || colour === undefined || !kind?.depths.includes(depth)) return null;
  if (compression !== 0 || filter !== 0 || (interlace !== 0 && interlace !== 1)) return null;
  return {
    width: view.getUint32(0),
    height: view.getUint32(4),
    colour,
    bitsPerPixel: kind.channels * depth,
    interlaced: interlace === 1,
  };
}

function pngDataIsWhole(
  header: PngHeader,
  image: readonly Uint8Array[],
  inflate: Inflate,
): boolean {
  const { width, height, bitsPerPixel, interlaced } = header;
  const rowBytes = (pixels: number) => 1 + Math.ceil((pixels * bitsPerPixel) / 8);
  const size = interlaced
    ? ADAM7.reduce((sum, [column, row, columnStep, rowStep]) => {
        const passWidth = Math.ceil(Math.max(0, width - column) / columnStep);
        const passHeight = Math.ceil(Math.max(0, height - row) / rowStep);
        return passWidth > 0 ? sum + passHeight * rowBytes(passWidth) : sum;
      }, 0)
    : height * rowBytes(width);
  if (size > PNG_MAX_RAW) return false;
  const raw = inflate(image, size + 1);
  if (raw.length !== size) return false;
  if (interlaced) return true;
  for (let row = 0; row < size; row += rowBytes(width)) if ((raw[row] ?? 5) > 4) return false;
  return true;
}

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, index) => {
  let value = index;
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  return value;
});

function crc32(bytes: Uint8Array): number {
  let crc = 0xffffffff;
  // By index: an iterator takes eight times as long, and the desk stands still meanwhile.
  for (let i = 0; i < bytes.length; i++) {
    crc = (CRC_TABLE[(crc ^ (bytes[i] ?? 0)) & 0xff] ?? 0) ^ (crc >>> 8);
  }
  return (crc ^ 0xffffffff) >>> 0;
}

function jpeg(bytes: Uint8Array): PictureSize | null {
  const view = viewOf(bytes);
  let frame: { width: number; height: number } | null = null;
  let scanned = false;
  let orientation = 1;
  let offset = 2;
  while (offset + 2 <= bytes.length) {
    if (bytes[offset] !== 0xff) return null;
    const marker = view.getUint8(offset + 1);
    if (marker === 0xff) {
      offset += 1;
      continue;
    }
    if (marker === 0xd9) {
      return frame && scanned ? sized("jpeg", frame.width, frame.height, orientation) : null;
    }
    if (marker === 0x01 || isRestart(marker)) {
      offset += 2;
      continue;
    }
    if (marker === 0xd8 || marker === 0x00 || offset + 4 > bytes.length) return null;
    const length = view.getUint16(offset + 2);
    const end = offset + 2 + length;
    if (length < 2 || end > bytes.length) return null;
    const data = bytes.subarray(offset + 4, end);
    if (marker === 0xe1 && lettersAt(data, 0, 6) === EXIF_MARK) orientation = exifOrientation(data);
    if (isFrameHeader(marker)) {
      const components = data[5] ?? 0;
      if (frame || ![1, 3, 4].includes(components) || length !== 8 + 3 * components) return null;
      frame = { height: view.getUint16(offset + 5), width: view.getUint16(offset + 7) };
    }
    offset = end;
    if (marker === 0xda) {
      if (!frame) return null;
      offset = afterScan(bytes, offset);
      scanned = true;
    }
  }
  return null;
}

const isRestart = (marker: number): boolean => marker >= 0xd0 && marker <= 0xd7;

const isFrameHeader = (marker: number): boolean =>
  marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

/** Where the marker after a scan's coded data stands; the file's end when there is none. */
function afterScan(bytes: Uint8Array, start: number): number {
  let offset = bytes.indexOf(0xff, start);
  while (offset >= 0 && offset + 1 < bytes.length) {
    const next = bytes[offset + 1] ?? 0;
    if (next !== 0xff && next !== 0x00 && !isRestart(next)) return offset;
    offset = bytes.indexOf(0xff, next === 0xff ? offset + 1 : offset + 2);
  }
  return bytes.length;
}

function webp(bytes: Uint8Array): PictureSize | null {
  const view = viewOf(bytes);
  const riffSize = view.getUint32(4, true);
  const riffEnd = 8 + riffSize;
  if (riffSize < 4 || riffEnd > bytes.length) return null;
  let canvas: Uint8Array | null = null;
  let image: { type: string; data: Uint8Array; isFirst: boolean } | null = null;
  let exif: Uint8Array | null = null;
  // Only what is read is kept: a file may hold millions of empty chunks.
  for (let offset = 12; offset + 8 <= riffEnd; ) {
    const isFirst = offset === 12;
    const type = lettersAt(bytes, offset, 4);
    const length = view.getUint32(offset + 4, true);
    const end = offset + 8 + length;
    if (end > riffEnd) return null;
    const data = bytes.subarray(offset + 8, end);
    if (type === "VP8X" && isFirst) canvas = data;
    else if (type === "VP8 " || type === "VP8L") image ??= { type, data, isFirst };
    else if (type === "EXIF") exif ??= data;
    offset = end + (length % 2);
  }
  if (!image) return null;
  const size = image.type === "VP8 " ? lossySize(image.data) : losslessSize(image.data);
  if (!size) return null;
  if (!canvas) return image.isFirst ? sized("webp", size.width, size.height, 1) : null;
  const whole = canvasSize(canvas);
  if (whole?.width !== size.width || whole.height !== size.height) return null;
  return sized("webp", size.width, size.height, exif ? exifOrientation(exif) : 1);
}

const uint24 = (view: DataView, offset: number): number =>
  view.getUint16(offset, true) + view.getUint8(offset + 2) * 0x10000;

function canvasSize(data: Uint8Array) {
  if (data.length < 10) return null;
  const view = viewOf(data);
  const animated = (view.getUint8(0) & 2) !== 0;
  return animated ? null : { width: 1 + uint24(view, 4), height: 1 + uint24(view, 7) };
}

function lossySize(data: Uint8Array) {
  if (data.length < 10) return null;
  const view = viewOf(data);
  const tag = uint24(view, 0);
  const isKeyFrame = (tag & 1) === 0;
  if (!isKeyFrame || 10 + (tag >>> 5) > data.length) return null;
  if (!startsWith(data.subarray(3), [0x9d, 0x01, 0x2a])) return null;
  return { width: view.getUint16(6, true) & 0x3fff, height: view.getUint16(8, true) & 0x3fff };
}

function losslessSize(data: Uint8Array) {
  if (data.length < 5 || data[0] !== 0x2f) return null;
  const bits = viewOf(data).getUint32(1, true);
  if (bits >>> 29 !== 0) return null;
  return { width: (bits & 0x3fff) + 1, height: ((bits >>> 14) & 0x3fff) + 1 };
}
