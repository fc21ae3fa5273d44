/** Takes a frame or the sound out of a video. */
import { rename, rm } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { CutError, ToolFailure, type Tools, writeFrames } from "./ffmpeg.ts";
import { readRecording, recordingInput } from "./media.ts";
import { clipFrames, photoLook, seekFrame } from "./picture/filters.ts";

/** Writes the frame that the video shows at a time; past its end, the last one. */
export async function still(tools: Tools, file: string, atSec: number, out: string): Promise<void> {
  const { video } = await readRecording(tools, file);
  if (!video) throw new CutError(`${file} holds no video to take a picture from.`);
  await writeWhole(out, async (partial) => {
    const filters = clipFrames({ inSec: atSec, durationSec: 0 }, 24);
    const written = await writeFrames(tools, [
      ...[...seekFrame(atSec), ...recordingInput(file), "-map", "0:V:0"],
      ...["-vf", [...filters, ...photoLook(video)].join(",")],
      ...["-frames:v", "1", "-c:v", "mjpeg", "-q:v", "2", "-f", "image2", "-update", "1"],
      `file:${partial}`,
    ]);
    if (written === 0) throw new CutError(`${file} shows no picture at ${atSec} s.`);
  });
}

export async function extractAudio(tools: Tools, file: string, out: string): Promise<void> {
  const { sound } = await readRecording(tools, file);
  if (!sound) throw new CutError(`${file} holds no sound.`);
  await writeWhole(out, async (partial) => {
    // The sound must keep its place under the picture: a new voice is laid over the same clip.
    const filters = ["-af", "aresample=48000:async=1:first_pts=0"];
    await tools.ffmpeg([
      ...[...recordingInput(file), "-map", "0:a:0", ...filters],
      ...["-map_metadata", "-1", "-c:a", "aac", "-b:a", "192k", "-f", "ipod", `file:${partial}`],
    ]);
  });
}

/** Whatever goes wrong, no half-written file takes the name. */
async function writeWhole(out: string, write: (partial: string) => Promise<void>): Promise<void> {
  const partial = join(dirname(out), `.${basename(out)}.${process.pid}.part`);
  try {
    await write(partial);
    await rename(partial, out);
  } catch (error) {
    throw error instanceof ToolFailure ? new CutError(error.cause) : error;
  } finally {
    await rm(partial, { force: true });
  }
}
