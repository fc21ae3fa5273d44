/** Takes a frame or the sound out of a video. */
import { type Tools, writeFrames } from "./ffmpeg.ts";
import { blame, readRecording, unusable } from "./media.ts";
import { writeWhole } from "./output.ts";
import { clipFrames, photoLook, videoFrom } from "./picture/filters.ts";
import { IN_PLACE, soundFrom } from "./sound/pcm.ts";

/** Writes the frame that the video shows at a time; past its end, the last one. */
export async function still(tools: Tools, file: string, atSec: number, out: string): Promise<void> {
  const { video } = await readRecording(tools, file);
  if (!video) throw unusable(file, "holds no video to take a picture from");
  await writeWhole(out, async (partial) => {
    const filters = clipFrames({ inSec: atSec, durationSec: 0 }, 24);
    const written = await writeFrames(tools, [
      ...videoFrom(file, atSec),
      ...["-vf", [...filters, ...photoLook(video)].join(",")],
      ...["-frames:v", "1", "-c:v", "mjpeg", "-q:v", "2", "-f", "image2", "-update", "1"],
      `file:${partial}`,
    ]).catch(blame(file, "can't be shown"));
    if (written === 0) throw unusable(file, `shows no picture at ${atSec} s`);
  });
}

export async function extractAudio(tools: Tools, file: string, out: string): Promise<void> {
  const recording = await readRecording(tools, file);
  if (!recording.sound) throw unusable(file, "holds no sound");
  const encoding = ["-map_metadata", "-1", "-c:a", "aac", "-b:a", "192k", "-f", "ipod"];
  await writeWhole(out, async (partial) => {
    // A new voice is laid over the same clip, so the sound must keep its place under the picture.
    const args = [...soundFrom(recording), "-af", IN_PLACE, ...encoding, `file:${partial}`];
    await tools.ffmpeg(args).catch(blame(file, "can't be heard"));
  });
}
