// Pictures through the browser's decoders, and posters of films.
import { execFileSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { createPictures } from "../main/shell/pictures.ts";
import type { Pictures } from "../main/shell/types.ts";
import { type Desk, openDesk } from "./shell/desk.ts";

/**
 * Pictures are made as plain pixels, written to the desk's folder, and converted through work
 * pages of one open desk. Results are judged by decoding them again and comparing sizes, while
 * input that can't be read has to give null instead of an error.
 */
let desk: Desk;
let pictures: Pictures;
const BOUNDS = { longestSide: 384, quality: 82 };
const file = (name: string) => join(desk.folder, name);
const sizeOf = (name: string) => pictures.decodeIsolated(readFileSync(file(name)), "image/jpeg");
const grey = (width: number, height: number) =>
  pictures.encodePng({ width, height }, new Uint8Array(width * height * 4).fill(128));

beforeAll(async () => {
  desk = await openDesk();
  pictures = createPictures(desk.core.windows.pages.openWorkPage);
});
afterAll(() => desk.end());

test("a whole picture has its size, and anything less has none", async () => {
  const png = await grey(300, 200);
  expect(await pictures.decodeIsolated(png, "image/png")).toEqual({ width: 300, height: 200 });
  // The first 40 bytes of a PNG still hold its signature and the header with width and height, 33
  // bytes together. A size read from the header alone would wrongly count as a whole picture.
  const broken = [png.subarray(0, 40), png.subarray(0, png.length - 60), Buffer.from("no picture")];
  for (const bytes of [...broken, new Uint8Array()]) {
    expect(await pictures.decodeIsolated(bytes, "image/png")).toBeNull();
  }
  expect(await pictures.toJpeg(file("missing.png"), BOUNDS)).toBeNull();
});

// The longest side is brought down to 384: 2000 × 0.192 is 384, and 1000 × 0.192 is 192. The
// smaller picture already fits and isn't enlarged.
test.each([
  [1000, 2000, { width: 192, height: 384 }],
  [200, 100, { width: 200, height: 100 }],
])("a picture of %i × %i becomes a JPEG within its bounds", async (width, height, size) => {
  writeFileSync(file("picture.png"), await grey(width, height));
  const jpeg = await pictures.toJpeg(file("picture.png"), BOUNDS);
  expect(jpeg?.subarray(0, 3)).toEqual(Buffer.from("ffd8ff", "hex"));
  writeFileSync(file("picture.jpg"), jpeg ?? "");
  expect(await sizeOf("picture.jpg")).toEqual(size);
});

test("a film has a thumbnail; a list of other files and a text have none", async () => {
  // The name is awkward for ffmpeg on purpose: it can read what stands before a colon as a
  // protocol, and %d as a pattern for numbered files. The prefix `file:` below settles the first
  // when the film is made.
  const film = file("film: 100%d.mp4");
  const source = ["-f", "lavfi", "-i", "testsrc2=size=1280x720:rate=25:duration=0.4"];
  execFileSync("ffmpeg", ["-v", "error", ...source, "-pix_fmt", "yuv420p", `file:${film}`]);
  writeFileSync(file("film.jpg"), (await pictures.systemThumbnail(film, BOUNDS)) ?? "");
  // 384 / 1280 is 0.3, and 720 × 0.3 is 216.
  expect(await sizeOf("film.jpg")).toEqual({ width: 384, height: 216 });

  // A playlist under a film's name, pointing at a film that does exist. ffmpeg can tell formats by
  // their content, so following the list would yield a thumbnail of another file.
  const list = `#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\n${film}\n#EXT-X-ENDLIST\n`;
  writeFileSync(file("list.mp4"), list);
  writeFileSync(file("text.mp4"), "only words\n");
  expect(await pictures.systemThumbnail(file("list.mp4"), BOUNDS)).toBeNull();
  expect(await pictures.systemThumbnail(file("text.mp4"), BOUNDS)).toBeNull();
});
