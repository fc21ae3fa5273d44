/** How long a file is, what it holds and how large its picture is. */
import { open } from "node:fs/promises";
import type { Probe } from "../../shared/cut/events.ts";
import { readWholeTiming, sourceOf, type VideoTiming } from "../../shared/videoTiming.ts";
import { readWavHeader, WAV_HEAD } from "../../shared/wavHeader.ts";
import type { Tools } from "./ffmpeg.ts";
import { checkFile, firstBytes, readPicture, readRecording, recordingInput } from "./media.ts";

const SOUND = { hasAudio: true, hasVideo: false, width: null, height: null };

/** Most files tell their length in headers that are read here; starting ffprobe takes far longer. */
export async function probe(tools: Tools, path: string): Promise<Probe> {
  const picture = await readPicture(path);
  if (picture) {
    const { width, height } = picture;
    return { durationSec: 0, hasAudio: false, hasVideo: false, width, height };
  }
  const wav = readWavHeader(await firstBytes(path, WAV_HEAD), await checkFile(path));
  if (wav) return { durationSec: wav.durationSec, ...SOUND };
  const timing = await readTiming(path);
  if (timing && timing.durationSec > 0) {
    const { durationSec, hasAudio, width, height } = timing;
    return { durationSec, hasAudio, hasVideo: true, width, height };
  }

  const { format, durationSec, video, sound } = await readRecording(tools, path);
  const told = video ? (video.durationSec ?? durationSec) : durationSec;
  const isGuess = format === "aac" || (format === "mp3" && !(await hasMp3Length(path)));
  return {
    durationSec: told === null || isGuess ? await countedLength(tools, path, video !== null) : told,
    hasAudio: sound !== null,
    hasVideo: video !== null,
    width: video?.width ?? null,
    height: video?.height ?? null,
  };
}

async function readTiming(path: string): Promise<VideoTiming | null> {
  const file = await open(path, "r");
  try {
    return await readWholeTiming(sourceOf(file, (await file.stat()).size));
  } finally {
    await file.close();
  }
}

/** Whether an MP3 names its length; without that ffprobe guesses it from the first frames' rate. */
async function hasMp3Length(path: string): Promise<boolean> {
  const start = await firstBytes(path, 10);
  const isTagged = start.length === 10 && start.toString("latin1", 0, 3) === "ID3";
  const [a = 0, b = 0, c = 0, d = 0] = start.subarray(6);
  const tagSize = isTagged ? 10 + (a << 21) + (b << 14) + (c << 7) + d : 0;
  const head = (await firstBytes(path, tagSize + 256)).subarray(tagSize).toString("latin1");
  return /Xing|Info|VBRI/.test(head);
}

/** The end of the last packet: what the file truly holds, at the price of reading all of it. */
async function countedLength(tools: Tools, path: string, isVideo: boolean): Promise<number> {
  let timeBase = 0;
  let end = 0;
  const listed = ["-map", isVideo ? "0:v:0" : "0:a:0", "-c", "copy", "-f", "framecrc", "-"];
  await tools.ffmpeg([...recordingInput(path), ...listed], {
    onLine(line) {
      const [, num, den] = /^#tb 0: (\d+)\/(\d+)/.exec(line) ?? [];
      if (den !== undefined) timeBase = Number(num) / Number(den);
      const [, start, length] = /^0, *-?\d+, *(-?\d+), *(\d+),/.exec(line) ?? [];
      if (length !== undefined) end = Math.max(end, Number(start) + Number(length));
    },
  });
  return end * timeBase;
}
