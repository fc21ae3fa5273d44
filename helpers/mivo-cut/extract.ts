/** Takes a frame or the sound out of a video. */
import { type Tools, writeFrames } from "./ffmpeg.ts";
import { blame, readRecording, recordingInput, unusable } from "./media.ts";
import { writeWhole } from "./output.ts";
import { clipFrames, photoLook, seekFrame } from "./picture/filters.ts";

/** Writes the frame that the video shows at a time; past its end, the last one. */
export async function still(tools: Tools, file: string, atSec: number, out: string): Promise<void> {
  const { video } = await readRecording(tools, file);
  if (!video) throw unusable(file, "holds no video to take a picture from");
  await writeWhole(out, async (partial) => {
    const filters = clipFrames({ inSec: atSec, durationSec: 0 }, 24);
    const written = await writeFrames(tools, [
      ...[...seekFrame(atSec), ...recordingInput(file), "-map", "0:V:0"],
      ...["-vf", [...filters, ...photoLook(video)].join(",")],
      ...["-frames:v", "1", "-c:v", "mjpeg", "-q:v", "2", "-f", "image2", "-update", "1"],
      `file:${partial}`,
    ]).catch(blame(file, "can't be shown"));
    if (written === 0) throw unusable(file, `shows no picture at ${atSec} s`);
  });
}

export async function extractAudio(tools: Tools, file: string, out: string): Promise<void> {
  const { sound } = await readRecording(tools, file);
  if (!sound) throw unusable(file, "holds no sound");
  await writeWhole(out, async (partial) => {
    // The sound must keep its place under the picture: a new voice is laid over the same clip.
    const filters = ["-af", "aresample=48000:async=1:first_pts=0"];
    await tools
      .ffmpeg([
        ...[...recordingInput(file), "-map", "0:a:0", ...filters],
        ...["-map_metadata", "-1", "-c:a", "aac", "-b:a", "192k", "-f", "ipod", `file:${partial}`],
      ])
      .catch(blame(file, "can't be heard"));
  });
}
