/*
 * Checks the cached timing reader against small movies built byte by byte in a temporary folder. A
 * spy around fileTiming counts the real reads, which tells a cached answer from a fresh one. The
 * tests share that folder, but each makes a reader of its own, so no cache carries over.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { createTimingReader, fileTiming } from "./timingReader.ts";

let base: string;
let root: string;
beforeAll(() => {
  base = mkdtempSync(join(tmpdir(), "mivo-timing-test-"));
  root = join(base, "show");
  mkdirSync(join(root, "media"), { recursive: true });
});
afterAll(() => rmSync(base, { recursive: true, force: true }));

/**
 * The size counts its own 4 bytes and the 4 of the type as well as the parts, hence the 8.
 */
const box = (type: string, ...parts: Uint8Array[]) => {
  const size = Buffer.alloc(4);
  size.writeUInt32BE(8 + Buffer.concat(parts).length);
  return Buffer.concat([size, Buffer.from(type), ...parts]);
};
const numbers = (...values: number[]) => {
  const bytes = Buffer.alloc(4 * values.length);
  for (const [n, value] of values.entries()) bytes.writeUInt32BE(value, 4 * n);
  return bytes;
};

/** A movie of that many seconds at 25 frames each. */
const movie = (seconds: number) => {
  // The last two numbers are units per second and the length in units: 50 at 25 make 2 seconds.
  const header = box("mdhd", numbers(0, 0, 0, 25, 25 * seconds));
  const handler = box("hdlr", numbers(0, 0), Buffer.from("vide"));
  const frames = box("stts", numbers(0, 1, 25 * seconds, 1));
  const media = box("mdia", header, handler, box("minf", box("stbl", frames)));
  return box("moov", box("trak", media));
};

test("a clip is read once, and again when its file changed", async () => {
  const read = vi.fn(fileTiming);
  const timing = createTimingReader(read);
  const clip = join(root, "media", "clip.mp4");
  writeFileSync(clip, movie(2));
  expect(await timing(root, "media/clip.mp4")).toMatchObject({ durationSec: 2, frames: 50 });
  await timing(root, "media/../media/clip.mp4");
  expect(read).toHaveBeenCalledTimes(1);
  // Movies of 2 and 3 seconds have the same size in bytes. The extra box changes the size, so the
  // stamp differs even if both writes got the same file time.
  writeFileSync(clip, Buffer.concat([movie(3), box("free")]));
  expect(await timing(root, "media/clip.mp4")).toMatchObject({ durationSec: 3 });

  writeFileSync(join(root, "media", "notes.mp4"), "no movie");
  expect(await timing(root, "media/notes.mp4")).toBeNull();
  await timing(root, "media/notes.mp4");
  // Two reads of the clip and one of the notes: a null is cached too.
  expect(read).toHaveBeenCalledTimes(3);
});

test("nothing outside the folder is read, and nothing that is no file", async () => {
  writeFileSync(join(base, "outside.mp4"), movie(2));
  const read = vi.fn(fileTiming);
  const timing = createTimingReader(read);
  for (const path of ["../outside.mp4", join(base, "outside.mp4"), "media", "media/gone.mp4"]) {
    expect(await timing(root, path)).toBeNull();
  }
  expect(read).not.toHaveBeenCalled();
  expect(await fileTiming(join(root, "gone.mp4"))).toBeNull();
});
