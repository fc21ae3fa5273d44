/*
 * Checks that a clip's sound comes back as bytes with its media type, and that the work folder is
 * removed after success and after failure alike. A fake extractor writes a text file where the
 * sound would go.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { clipSound } from "./clipSound.ts";

test("a clip's sound is read, and nothing is left of the way there", async () => {
  const root = mkdtempSync(join(tmpdir(), "mivo-sound-"));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  const temp = join(root, "temp");
  mkdirSync(temp);
  writeFileSync(join(root, "clip.mp4"), "a clip");

  // Writes the path it was given into the sound, which shows that the clip was looked up under the
  // show's root.
  const extractAudio = (clip: string, out: string) => writeFile(out, `the sound of ${clip}`);
  const sound = await clipSound(root, "clip.mp4", { cut: { extractAudio }, temp });
  expect(sound.mediaType).toBe("audio/mp4");
  expect(String(sound.data)).toBe(`the sound of ${join(root, "clip.mp4")}`);

  const fails = { extractAudio: () => Promise.reject(new Error("no sound")) };
  await expect(clipSound(root, "clip.mp4", { cut: fails, temp })).rejects.toThrow("no sound");
  // Looks once, after both calls, so it covers the two ways out.
  expect(readdirSync(temp)).toEqual([]);
});
