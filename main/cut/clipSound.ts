/*
 * Extracts a clip's sound into a short-lived work folder and hands it back as bytes in memory, so
 * the caller has no file to remove.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { Media } from "../providers/contracts.ts";
import type { CutRenderer } from "./client.ts";
import { showPath } from "./showPath.ts";
import { inWorkFolder } from "./workFolder.ts";

/** The sound of a show's clip, to be spoken again in another voice. */
export function clipSound(
  root: string,
  clip: string,
  { cut, temp }: { cut: Pick<CutRenderer, "extractAudio">; temp: string },
): Promise<Media> {
  const file = showPath(root, clip);
  return inWorkFolder(temp, "revoice", async (folder) => {
    const sound = join(folder, "audio.m4a");
    await cut.extractAudio(file, sound);
    // The read is awaited inside the callback, because the folder does not outlast it.
    return { data: await readFile(sound), mediaType: "audio/mp4" };
  });
}
