import { crc32, deflateSync, inflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { type Inflate, pictureKind, pictureSize } from "./pictureHeader.ts";

const inflate: Inflate = (parts, limit) =>
  inflateSync(Buffer.concat(parts), { maxOutputLength: limit });
const sizeOf = (bytes: Uint8Array) => pictureSize(bytes, inflate);

const uint = (length: 2 | 3 | 4, value: number, little = false) => {
  const bytes = Buffer.alloc(length);
  if (little) bytes.writeUIntLE(value, 0, length);
  else bytes.writeUIntBE(value, 0, length);
  return bytes;
};

/** A TIFF block whose second entry is the orientation. */
function exif(orientation: number, { little = true, type = 3 } = {}) {
  const entry = (tag: number, value: number, valueType: number) => [
    uint(2, tag, little),
    uint(2, valueType, little),
    uint(4, 1, little),
    valueType === 3 ? uint(2, value, little) : uint(4, value, little),
    Buffer.alloc(valueType === 3 ? 2 : 0),
  ];
  return Buffer.concat([
    Buffer.from(little ? "II" : "MM"),
    uint(2, 42, little),
    uint(4, 8, little),
    uint(2, 2, little),
    ...entry(256, 9, 3),
    ...entry(274, orientation, type),
  ]);
}

const pngChunk = (type: string, data: Uint8Array = Buffer.alloc(0)) => {
  const body = Buffer.concat([Buffer.from(type), data]);
  return Buffer.concat([uint(4, data.length), body, uint(4, crc32(body))]);
};
const pngFile = (...chunks: Buffer[]) =>
  Buffer.concat([Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]), ...chunks]);
const ihdr = (width: number, height: number, depth = 8, colour = 0, interlace = 0) =>
  pngChunk(
    "IHDR",
    Buffer.concat([uint(4, width), uint(4, height), Buffer.from([depth, colour, 0, 0, interlace])]),
  );
const idat = (rawBytes: number, fill = 0) =>
  pngChunk("IDAT", deflateSync(Buffer.alloc(rawBytes, fill)));
const end = pngChunk("IEND");

const png = pngFile(ihdr(3, 2), pngChunk("tEXt", Buffer.from("who")), idat(8), end);
/** The seven passes of a 3 × 2 picture of one byte a pixel: one pixel, one, two and a row of three. */
const interlacedBytes = 2 + 2 + 2 + 4;

const segment = (marker: number, data: Uint8Array) =>
  Buffer.concat([Buffer.from([0xff, marker]), uint(2, data.length + 2), data]);
const frame = (width: number, height: number, components = 3, marker = 0xc0) =>
  segment(
    marker,
    Buffer.concat([
      Buffer.from([8]),
      uint(2, height),
      uint(2, width),
      Buffer.from([components]),
      Buffer.alloc(3 * components),
    ]),
  );
const scan = Buffer.concat([
  segment(0xda, Buffer.alloc(6)),
  Buffer.from([1, 0xff, 0, 2, 0xff, 0xd3, 4]),
]);
const eoi = Buffer.from([0xff, 0xd9]);
const jpegFile = (...parts: Buffer[]) => Buffer.concat([Buffer.from([0xff, 0xd8]), ...parts]);
const exifSegment = (block: Buffer) =>
  segment(0xe1, Buffer.concat([Buffer.from("Exif\0\0"), block]));

const webpChunk = (type: string, data: Uint8Array) =>
  Buffer.concat([
    Buffer.from(type),
    uint(4, data.length, true),
    data,
    Buffer.alloc(data.length % 2),
  ]);
const webpFile = (...chunks: Buffer[]) => {
  const body = Buffer.concat([Buffer.from("WEBP"), ...chunks]);
  return Buffer.concat([Buffer.from("RIFF"), uint(4, body.length, true), body]);
};
const lossless = (width: number, height: number) =>
  webpChunk(
    "VP8L",
    Buffer.concat([Buffer.from([0x2f]), uint(4, (height - 1) * 2 ** 14 + width - 1, true)]),
  );
const lossy = (width: number, height: number, tag = 0) =>
  webpChunk(
    "VP8 ",
    Buffer.concat([
      uint(3, tag, true),
      Buffer.from([0x9d, 1, 0x2a]),
      uint(2, width, true),
      uint(2, height, true),
    ]),
  );
const canvas = (width: number, height: number, flags = 0) =>
  webpChunk(
    "VP8X",
    Buffer.concat([
      Buffer.from([flags, 0, 0, 0]),
      uint(3, width - 1, true),
      uint(3, height - 1, true),
    ]),
  );

describe("pictures that are taken", () => {
  test.each([
    ["a PNG", png, "png", 3, 2, 1],
    ["a PNG with bytes after its end", Buffer.concat([png, Buffer.from("x")]), "png", 3, 2, 1],
    ["an interlaced PNG", pngFile(ihdr(3, 2, 8, 0, 1), idat(interlacedBytes), end), "png", 3, 2, 1],
    [
      "a PNG that is turned, by the later of two marks",
      pngFile(ihdr(3, 2), pngChunk("eXIf", exif(3)), idat(8), pngChunk("eXIf", exif(8)), end),
      "png",
      2,
      3,
      8,
    ],
    [
      "a PNG at the largest side, one bit a pixel",
      pngFile(ihdr(16384, 16384, 1), idat(2049 * 16384), end),
      "png",
      16384,
      16384,
      1,
    ],
    [
      "a JPEG from a camera held upright",
      jpegFile(exifSegment(exif(6, { little: false })), frame(4000, 3000), scan, eoi),
      "jpeg",
      3000,
      4000,
      6,
    ],
    [
      "a JPEG in several scans, with fill bytes",
      jpegFile(frame(40, 30, 3, 0xc2), scan, Buffer.from([0xff]), segment(0xc4, scan), scan, eoi),
      "jpeg",
      40,
      30,
      1,
    ],
    [
      "an orientation of the wrong type",
      jpegFile(exifSegment(exif(6, { type: 4 })), frame(40, 30), scan, eoi),
      "jpeg",
      40,
      30,
      1,
    ],
    ["a simple WebP", webpFile(lossy(0x4000 + 20, 10)), "webp", 20, 10, 1],
    [
      "a WebP with a canvas",
      webpFile(canvas(100, 99), lossless(100, 99), webpChunk("EXIF", exif(5))),
      "webp",
      99,
      100,
      5,
    ],
  ])("%s", (_, bytes, type, width, height, orientation) => {
    expect(sizeOf(bytes)).toEqual({ type, width, height, orientation });
    expect(pictureKind(bytes)).toBe(type);
  });
});

describe("pictures that are refused", () => {
  test.each([
    ["no IEND", pngFile(ihdr(3, 2), idat(8))],
    ["a side of 16385", pngFile(ihdr(16385, 1), idat(16386), end)],
    ["more image data than we inflate", pngFile(ihdr(16384, 16384), idat(8), end)],
    ["a palette after the image", pngFile(ihdr(3, 2, 8, 3), idat(8), pngChunk("PLTE"), end)],
    ["a depth that the colour type has not", pngFile(ihdr(3, 2, 4, 2), idat(8), end)],
    ["an unknown row filter", pngFile(ihdr(3, 2), idat(8, 5), end)],
    ["a missing row", pngFile(ihdr(3, 2), idat(4), end)],
    ["a row too many", pngFile(ihdr(3, 2), idat(12), end)],
    ["an interlaced byte short", pngFile(ihdr(3, 2, 8, 0, 1), idat(interlacedBytes - 1), end)],
    ["image data that is no zlib", pngFile(ihdr(3, 2), pngChunk("IDAT", Buffer.alloc(9, 7)), end)],
    ["a second header", pngFile(ihdr(3, 2), ihdr(3, 2), idat(8), end)],
    ["two frames", jpegFile(frame(4, 3), frame(4, 3), scan, eoi)],
    ["two components", jpegFile(frame(4, 3, 2), scan, eoi)],
    ["a scan before the frame", jpegFile(scan, frame(4, 3), eoi)],
    ["no scan", jpegFile(frame(4, 3), eoi)],
    ["bytes between markers", jpegFile(frame(4, 3), Buffer.from([1]), scan, eoi)],
    ["a third byte that begins no marker", Buffer.from([0xff, 0xd8, 0, 0, 0])],
    ["an animation", webpFile(canvas(9, 9, 2), lossless(9, 9))],
    ["an image smaller than its canvas", webpFile(canvas(100, 100), lossless(100, 99))],
    ["an image behind another chunk", webpFile(webpChunk("ICCP", exif(1)), lossless(9, 9))],
    ["no key frame", webpFile(lossy(20, 10, 1))],
    ["a first partition past the data", webpFile(lossy(20, 10, 1 << 5))],
  ])("%s", (_, bytes) => {
    expect(sizeOf(bytes)).toBeNull();
  });

  test("anything cut short, and a PNG with any byte changed", () => {
    const whole = [
      png,
      jpegFile(exifSegment(exif(6)), frame(4, 3), scan, eoi),
      webpFile(canvas(9, 9), lossless(9, 9), webpChunk("EXIF", exif(5))),
    ];
    for (const bytes of whole) {
      expect(sizeOf(bytes)).not.toBeNull();
      for (let length = 0; length < bytes.length; length++) {
        expect(sizeOf(bytes.subarray(0, length))).toBeNull();
      }
    }
    for (let index = 0; index < png.length; index++) {
      const changed = Buffer.from(png);
      changed[index] = (changed[index] ?? 0) ^ 0x10;
      expect(sizeOf(changed)).toBeNull();
    }
  });
});
