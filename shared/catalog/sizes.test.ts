import { expect, test } from "vitest";
import { seedance } from "./fixtures.ts";
import { areaOf, dimensions, largestDimensions, sizeOf, sizesAt } from "./sizes.ts";

const { sizes = [], resolutions } = seedance;
const written = ({ width, height }: { width: number; height: number }) => `${width}x${height}`;

test("a model's listed sizes fall to its resolutions by their short side, else by the nearest area", () => {
  expect(resolutions.map((name) => sizesAt(name, sizes, resolutions).map(written))).toEqual([
    sizes.slice(0, 6),
    sizes.slice(6, 12),
    sizes.slice(12),
  ]);
  expect(sizesAt("2K", ["2560x1440"], ["1080p", "2K"])).toHaveLength(1);
  expect(sizesAt("1080p", ["2560x1440"], ["1080p", "4K"])).toHaveLength(1);
});

test.each([
  ["720p", "9:16", "720x1280"],
  ["480p", "3:2", "784x522"],
])("%s at %s is %s among the listed sizes", (resolution, ratio, size) => {
  expect(written(dimensions(resolution, ratio, sizes, resolutions))).toBe(size);
});

test.each([
  ["2K", "16:9", "2560x1440"],
  ["2K", "1:1", "1920x1920"],
  ["1.5K", "1:1", "2048x2048"],
  ["1080p", "adaptive", "1920x1080"],
  ["huge", "16:9", "1280x720"],
])("%s at %s is %s where no size is listed", (resolution, ratio, size) => {
  expect(written(dimensions(resolution, ratio))).toBe(size);
});

test.each([
  ["480p", "992x432"],
  ["720p", "1112x834"],
  ["1080p", "2206x946"],
])("the largest size at %s is %s", (resolution, size) => {
  expect(written(largestDimensions(resolution, sizes, resolutions))).toBe(size);
});

test("a size reads with either cross, and a side of nothing does not", () => {
  expect(sizeOf("1280 × 720")).toEqual({ width: 1280, height: 720 });
  expect([sizeOf("0x720"), sizeOf("auto")]).toEqual([undefined, undefined]);
});

test.each([
  ["480p", 853, 480],
  ["512", 910, 512],
  ["768p", 1365, 768],
  ["1K", 1820, 1024],
  ["1.5K", 2731, 1536],
  ["2K", 2560, 1440],
  ["4K", 3840, 2160],
])("%s has the area of a frame %d wide", (resolution, long, short) => {
  expect(areaOf(resolution)).toBe(long * short);
});
