/*
 * Checks how posters are made, kept, left to rest and served, on files in a fresh folder for each
 * test. The usual thumbnail maker holds each request open until the test ends it through `begun`,
 * which shows how many run at once and in which order. Tests that need another maker or clock
 * replace `posters` with their own.
 */
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { tempFolder } from "./desk.fixture.ts";
import {
  createPosters,
  type Posters,
  servePoster,
  type Thumbnail,
  thumbnailBy,
} from "./posters.ts";

let root: string;
let cache: string;
let posters: Posters;
/** What ends each thumbnail under way, in the order in which they began. */
let begun: { file: string; end(jpeg: string | null): void }[];
const thumbnail = vi.fn<Thumbnail>(
  (path) =>
    new Promise((resolve) => {
      const file = path.slice(path.lastIndexOf("/") + 1);
      begun.push({ file, end: (jpeg) => resolve(jpeg === null ? null : Buffer.from(jpeg)) });
    }),
);

beforeEach(() => {
  const folder = tempFolder();
  root = join(folder, "show");
  cache = join(folder, "posters");
  mkdirSync(root);
  // Each file holds just its name as text, which is enough because no maker here decodes anything.
  for (const name of ["a.png", "b.mp4", "c.webp", "d.svg", "e.mp3"]) {
    writeFileSync(join(root, name), name);
  }
  // Lies beside the show's folder, where the address with `..%2F` points; it must get no poster.
  writeFileSync(join(folder, "outside.png"), "outside");
  begun = [];
  thumbnail.mockClear();
  posters = createPosters(cache, thumbnail);
});

const poster = (path: string) => posters.posterOf(root, path);
test("a poster is made once, two are made at a time, and the next desk finds them", async () => {
  // Four requests for three files: the second a.png joins the making of the first. With two
  // places, c.webp has to wait.
  const asked = ["a.png", "a.png", "b.mp4", "c.webp"].map(poster);
  await expect.poll(() => begun).toHaveLength(2);
  expect(begun.map(({ file }) => file)).toEqual(["a.png", "b.mp4"]);
  // Ending the second one first frees a place, so c.webp begins while a.png is still under way.
  begun[1]?.end("B");
  await asked[2];
  await expect.poll(() => begun).toHaveLength(3);
  begun[0]?.end("A");
  begun[2]?.end("C");
  const made = await Promise.all(asked);
  expect(made.map((file) => file && readFileSync(file, "utf8"))).toEqual(["A", "A", "B", "C"]);

  // The new instance remembers nothing but shares the cache folder, so the poster is found on disk
  // and the count stays at three.
  posters = createPosters(cache, thumbnail);
  expect(await poster("a.png")).toBe(made[0]);
  expect(thumbnail).toHaveBeenCalledTimes(3);
});

test("what did not become a poster is left alone until it changes", async () => {
  const tried = poster("b.mp4");
  await expect.poll(() => begun).toHaveLength(1);
  begun[0]?.end(null);
  expect([await tried, await poster("b.mp4")]).toEqual([null, null]);
  expect(thumbnail).toHaveBeenCalledOnce();

  // The size goes from 5 to 12 bytes, which gives the file a new key; the rest after the failure
  // belongs to the old key.
  writeFileSync(join(root, "b.mp4"), "filmed again");
  const again = poster("b.mp4");
  await expect.poll(() => begun).toHaveLength(2);
  begun[1]?.end("B");
  expect(await again).toMatch(/[/\\][0-9a-f]{2}[/\\][0-9a-f]{40}\.jpg$/);
});

test("what did not become a poster is tried again after a while, and ever more rarely", async () => {
  let minute = 0;
  const tries: number[] = [];
  const fails: Thumbnail = async () => {
    tries.push(minute);
    return minute < 15 ? null : Buffer.from("B");
  };
  posters = createPosters(cache, fails, () => minute * 60_000);
  for (; minute < 15; minute++) expect(await poster("b.mp4")).toBeNull();
  expect(await poster("b.mp4")).not.toBeNull();
  // Each failure doubles the rest: 0 rests until 1, 1 until 3, 3 until 7 and 7 until 15, where the
  // maker succeeds.
  expect(tries).toEqual([0, 1, 3, 7, 15]);
});

test("only a picture goes to the browser's decoders, and then to the system when they fail", async () => {
  const toJpeg = vi.fn(async () => null);
  const systemThumbnail = vi.fn(async () => Buffer.from("a frame"));
  posters = createPosters(cache, thumbnailBy({ toJpeg, systemThumbnail }));
  await Promise.all([poster("a.png"), poster("b.mp4")]);
  const options = { longestSide: 384, quality: 82 };
  expect(toJpeg.mock.calls).toEqual([[join(root, "a.png"), options]]);
  // Once for the clip, which skips the decoders, and once for the picture that they could not turn
  // into a JPEG.
  expect(systemThumbnail).toHaveBeenCalledTimes(2);
});

test.each([
  ["thumb/a.png", 200, "A"],
  ["thumb/d.svg", 404, "no poster"],
  ["thumb/e.mp3", 404, "no poster"],
  ["thumb/gone.png", 404, "no poster"],
  ["thumb/..%2Foutside.png", 404, "no poster"],
  ["thumb/%E0%A4%A.png", 400, "not a path"],
  ["project/a.png", 404, "no project"],
])("tarn://%s answers %i", async (address, status, body) => {
  // This maker never fails, so every refusal below comes from the address, the kind of file or its
  // absence.
  posters = createPosters(cache, async () => Buffer.from("A"));
  const request = new Request(`tarn://${address}`);
  const answer = await servePoster(request, root, posters);
  expect([answer.status, await answer.text()]).toEqual([status, body]);
  // The missing folder is checked before the path is decoded, so even the malformed address
  // answers 404 here.
  expect((await servePoster(request, null, posters)).status, "without a folder").toBe(404);
});
