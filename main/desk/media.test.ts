/*
 * Checks the range arithmetic by itself and then whole answers of serveMedia, against real files
 * in a temporary folder. The folder is made once, while the module loads, and the tests only read
 * it, so their order doesn't matter. It is removed after the last of them.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, truncateSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { parseRange, serveMedia } from "./media.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-media-"));
/**
 * The root lies one level below the temporary folder, so that outside.png is a real file that an
 * address could reach only by leaving the root.
 */
const root = join(folder, "show");
mkdirSync(join(root, "media"), { recursive: true });
writeFileSync(join(folder, "outside.png"), "outside");
writeFileSync(join(root, "media", "clip.mp4"), "0123456789");
// With a size of 0 the end is -1, so the length comes to -1 - 0 + 1 = 0, and the stream is opened
// without bounds.
writeFileSync(join(root, "media", "empty.mp4"), "");
writeFileSync(join(root, "media", "drawing.svg"), "<svg/>");
writeFileSync(join(root, "media", "a look é.png"), Buffer.from([0xff, 0xd8, 0xff, 0xe0]));
writeFileSync(join(root, "media", "song.FLAC"), "a song");
writeFileSync(join(root, "media", "endless.png"), "");
// Stretches the file to its size without writing the content. The answer is 413 by the size alone,
// before a byte is read.
truncateSync(join(root, "media", "endless.png"), 1.9e9);
writeFileSync(join(root, "mivo.json"), "{}");
symlinkSync(join(folder, "outside.png"), join(root, "media", "link.png"));
afterAll(() => rmSync(folder, { recursive: true }));

// A range without a first number counts from the end: -5 of 300 bytes starts at 300 - 5 = 295, and
// -500 is held at 0. With -0 the start is 300, past the last byte 299, hence invalid.
test.each([
  [null, 300, null],
  ["bytes=0-", 300, { start: 0, end: 299 }],
  [" bytes=10-19 ", 300, { start: 10, end: 19 }],
  ["bytes=10-900", 300, { start: 10, end: 299 }],
  ["bytes=-500", 300, { start: 0, end: 299 }],
  ["bytes=-5", 300, { start: 295, end: 299 }],
  ["bytes=-0", 300, "invalid"],
  ["bytes=100-", 100, "invalid"],
  ["bytes=9-3", 100, "invalid"],
  ["bytes=-", 100, "invalid"],
  ["bytes=0-1,5-6", 100, "invalid"],
  ["items=0-1", 100, "invalid"],
])("the range %s of %i bytes", (header, size, range) => {
  expect(parseRange(header, size)).toEqual(range);
});

// The name's ending is judged before the disk is looked at: mivo.json exists and gets 403,
// gone.mp4 doesn't and gets 404. The encoded slash in ..%2F keeps the URL parser from resolving
// the two dots, so the path still holds them when it is decoded and has to be stopped at the
// folder's edge.
test.each([
  ["project/media/clip.mp4", 200, "0123456789"],
  ["project/media/empty.mp4", 200, ""],
  ["project/media/song.FLAC", 200, "a song"],
  ["project/media/endless.png", 413, "too large"],
  ["project/media/gone.mp4", 404, "not found"],
  ["project/media", 403, "not a medium"],
  ["project/mivo.json", 403, "not a medium"],
  // A few parts that use each other would take the window away.
  ["project/media/drawing.svg", 403, "not a medium"],
  ["project/media/%E0%A4%A.png", 400, "bad path"],
  ["project/..%2Foutside.png", 404, "not found"],
  ["project/media/link.png", 404, "not found"],
  ["sample/media/clip.mp4", 404, "no project"],
])("tarn://%s answers %i", async (address, status, body) => {
  const answer = await serveMedia(new Request(`tarn://${address}`), root);
  expect([answer.status, await answer.text()]).toEqual([status, body]);
});

test("with no folder open there is nothing to serve", async () => {
  const answer = await serveMedia(new Request("tarn://project/media/clip.mp4"), null);
  expect([answer.status, await answer.text()]).toEqual([404, "no project"]);
});

test("a player gets the bytes it asks for, or the size when there are none", async () => {
  const ask = (range: string) =>
    serveMedia(new Request("tarn://project/media/clip.mp4", { headers: { Range: range } }), root);
  const part = await ask("bytes=3-5");
  expect([part.status, part.headers.get("content-range"), await part.text()]).toEqual([
    206,
    "bytes 3-5/10",
    "345",
  ]);
  // The ten bytes end at 9, so a start at 10 lies past them. The answer carries the size, by which
  // a player can ask again.
  const none = await ask("bytes=10-");
  expect([none.status, none.headers.get("content-range")]).toEqual([416, "bytes */10"]);
});

test("a JPEG under another name is served as what it is", async () => {
  const answer = await serveMedia(new Request("tarn://project/media/a%20look%20%C3%A9.png"), root);
  expect(answer.headers.get("content-type")).toBe("image/jpeg");
});
