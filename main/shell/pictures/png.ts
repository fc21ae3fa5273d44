/*
 * Writes a PNG by hand: the signature, then a header, all rows compressed as one block, and an
 * empty end chunk. The chunks must stand in this order.
 */
import { crc32, deflateSync } from "node:zlib";
import type { PictureSize } from "../types.ts";

/**
 * As latin1 the first character stays the single byte 0x89; UTF-8 would make two of it.
 */
const SIGNATURE = Buffer.from("\x89PNG\r\n\x1a\n", "latin1");
const DEPTH = 8;
const RED_GREEN_BLUE_ALPHA = 6;

/** Encodes rows of red, green, blue and alpha bytes. */
export function encodePng({ width, height }: PictureSize, pixels: Uint8Array): Uint8Array {
  const row = width * 4;
  if (pixels.length !== row * height) {
    throw new Error(`A picture of ${width} × ${height} has ${row * height} bytes of colour.`);
  }
  // The last three bytes stay 0: the standard compression and filter methods, and no interlacing.
  const head = Buffer.alloc(13);
  head.writeUInt32BE(width, 0);
  head.writeUInt32BE(height, 4);
  head.writeUInt8(DEPTH, 8);
  head.writeUInt8(RED_GREEN_BLUE_ALPHA, 9);
  // Each row begins with the number of its filter: 0 for none.
  const rows = Buffer.alloc((row + 1) * height);
  for (let y = 0; y < height; y++) {
    // The added 1 skips the filter byte: with a width of 2, row 1 goes from pixel byte 8 to byte
    // 10.
    rows.set(pixels.subarray(y * row, (y + 1) * row), y * (row + 1) + 1);
  }
  return Buffer.concat([
    SIGNATURE,
    chunk("IHDR", head),
    chunk("IDAT", deflateSync(rows)),
    chunk("IEND", Buffer.alloc(0)),
  ]);
}

/**
 * The length counts the data alone, while the checksum covers the type as well.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, "latin1"), data]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, sum]);
}
