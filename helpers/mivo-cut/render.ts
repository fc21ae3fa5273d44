/** Makes the movie that a specification describes. */
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { playedFiles, type RenderSpec } from "../../shared/renderSpec.ts";
import type { Tools } from "./ffmpeg.ts";
import type { RenderJob } from "./job.ts";
import { createLettering } from "./lettering/lettering.ts";
import { checkFile, type Recording, readRecording } from "./media.ts";
import { writeWhole } from "./output.ts";
import { together } from "./parallel.ts";
import { encodePicture, movieFrames, TICKS } from "./picture/encode.ts";
import { makeSound } from "./sound/mix.ts";

/** The share of the work that is done when all parts are encoded. */
const PICTURE_SHARE = 0.97;

export interface RenderContext {
  tools: Tools;
  stop: AbortController;
  fonts: string;
  onProgress: (done: number) => void;
}

/** Answers the movie's length in seconds. */
export async function render(
  spec: RenderSpec,
  { tools, stop, fonts, onProgress }: RenderContext,
): Promise<number> {
  const frames = movieFrames(spec);
  if (frames === 0) throw new Error("There is nothing to render: no shot takes any time.");
  const durationSec = frames / spec.fps;
  for (const path of playedFiles(spec)) await checkFile(path);

  const folder = await mkdtemp(join(tmpdir(), "mivo-cut-"));
  try {
    await writeWhole(spec.out, async (partial) => {
      const recordings = new Map<string, Promise<Recording>>();
      const recordingOf = (path: string) => {
        const recording = recordings.get(path) ?? readRecording(tools, path);
        recordings.set(path, recording);
        return recording;
      };
      const job: RenderJob = { spec, tools, recordingOf, stop, folder, fonts };
      const lettering = await createLettering(job);
      const [parts, sound] = await together(
        stop,
        encodePicture(job, lettering, (encoded) => onProgress((encoded / frames) * PICTURE_SHARE)),
        makeSound(job, durationSec),
      );
      await joinParts(job, parts, sound, partial);
    });
    return durationSec;
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

async function joinParts(
  { tools, spec, folder }: RenderJob,
  parts: readonly string[],
  sound: string,
  out: string,
): Promise<void> {
  const list = parts.map((part) => `file '${part}'\n`).join("");
  // Parts are joined at microseconds, which are no whole frames: each frame goes back to its place.
  const whole = (time: string) => `round(${time}/${TICKS})*${TICKS}`;
  const toFrames = `setts=pts=${whole("PTS")}:dts=${whole("DTS")}:duration=${TICKS}`;
  await writeFile(join(folder, "parts.txt"), `ffconcat version 1.0\n${list}`);
  await tools.ffmpeg(
    [
      ...["-f", "concat", "-i", "parts.txt", "-i", sound, "-map", "0:v", "-map", "1:a"],
      ...["-c", "copy", "-bsf:v", toFrames],
      ...["-video_track_timescale", String(spec.fps * TICKS)],
      // The index stands first, so that the movie plays while it is still being fetched.
      ...["-movflags", "+faststart", "-f", "mp4", `file:${out}`],
    ],
    { cwd: folder },
  );
}
