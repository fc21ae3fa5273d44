/*
 * Checks how the lengths of a show's files are found, on real media made once and shared by the
 * tests. The probe is a mock that answers 1.5 s, so that figure marks a file which could not tell
 * its length itself. Each test creates its own measure, so no remembered length passes from one to
 * the next.
 */
import { execFileSync } from "node:child_process";
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { drawPicture, filmClip, speakLine } from "../../mock/media.ts";
import type { CutRenderer } from "./client.ts";
import { createMeasure } from "./measure.ts";

const base = mkdtempSync(join(tmpdir(), "mivo-measure-"));
const root = join(base, "show");
// A folder named like a film: it is found on disk but is no file, so it gets no length.
mkdirSync(join(root, "folder.mp4"), { recursive: true });
afterAll(() => rmSync(base, { recursive: true, force: true }));
const write = (name: string, content: Uint8Array | string) =>
  writeFileSync(join(root, name), content);

const frame = { prompt: "A pier", note: "", width: 64, height: 64 };
const clip = (seconds: number) => filmClip({ ...frame, seconds, sound: true });
write("picture.png", await drawPicture(frame));
write("clip.mp4", await clip(2));
write("line.mp3", await speakLine("Où es-tu, mère ?", "low"));
// Empty, so its own bytes tell nothing and the probe is asked, which throws for this name.
write("damaged.m4a", "");
// Leads from inside the show to the folder around it.
symlinkSync(base, join(root, "out"));
const silence = (name: string, seconds: string) =>
  execFileSync("ffmpeg", [
    ...["-v", "error", "-y", "-f", "lavfi", "-i", "anullsrc", "-t", seconds, join(root, name)],
  ]);
silence("line.wav", "3");
silence("line.m4a", "3");

const sound = { hasAudio: true, hasVideo: false, width: null, height: null };
const probe = vi.fn<CutRenderer["probe"]>(async (file) => {
  if (file.includes("damaged")) throw new Error("is empty");
  return { durationSec: 1.5, ...sound };
});
// The mock is shared, and the tests count its calls.
beforeEach(() => {
  probe.mockClear();
});

test("what a file says itself is believed, the others are probed, and what doesn't read is left out", async () => {
  const measure = createMeasure({ probe });
  const paths = ["line.m4a", "clip.mp4", "line.wav", "line.mp3", "picture.png", "damaged.m4a"];
  // The clip is asked for twice but measured once, as repeated paths are merged first.
  const lengths = await measure(root, [...paths, "folder.mp4", "gone.mp3", "clip.mp4"]);
  expect(Object.entries(lengths)).toEqual([
    ["line.m4a", 1.5],
    ["clip.mp4", expect.closeTo(2, 1)],
    ["line.wav", 3],
    ["line.mp3", expect.closeTo(1.1, 1)],
    ["picture.png", 0],
  ]);
  // Files are read several at a time, so the order of the calls is not fixed.
  const probed = probe.mock.calls.map(([file]) => file).sort();
  expect(probed).toEqual(["damaged.m4a", "line.m4a"].map((name) => join(root, name)));
});

test("a file is read once, until it changes", async () => {
  const measure = createMeasure({ probe });
  // Both calls start before either has a result: the later one finds the promise that the first
  // has stored, and waits for it.
  await Promise.all([measure(root, ["line.m4a"]), measure(root, ["line.m4a"])]);
  await measure(root, ["line.m4a"]);
  expect(probe).toHaveBeenCalledTimes(1);
  // A new size and time of change give the file another stamp. The mock still answers 1.5 s, so
  // only the count of calls shows the second reading.
  silence("line.m4a", "2");
  await measure(root, ["line.m4a"]);
  expect(probe).toHaveBeenCalledTimes(2);
});

test("a folder that is away, with its media or alone, is told apart from files without a length", async () => {
  const measure = createMeasure({ probe });
  // The first folder does not exist; the second does, but its media link leads to nothing.
  const [away, without] = [join(base, "away"), join(base, "without")];
  mkdirSync(without);
  symlinkSync(away, join(without, "media"));
  for (const folder of [away, without]) {
    const measured = measure(folder, ["media/clip.mp4"]);
    await expect(measured, folder).rejects.toThrow("Connect its disk");
  }
});

test("nothing outside the show is measured, and what lies in it is all the same", async () => {
  const measure = createMeasure({ probe });
  // A readable clip outside the show: only its place can keep it out of the result, not a failed
  // reading.
  copyFileSync(join(root, "clip.mp4"), join(base, "clip.mp4"));
  const lengths = await measure(root, ["../clip.mp4", "out/clip.mp4", "clip.mp4"]);
  expect(Object.keys(lengths)).toEqual(["clip.mp4"]);
});
