/** How long a file is, what it holds and how large its picture is. */
import { open } from "node:fs/promises";
import type { Probe } from "../../shared/cut/events.ts";
import { mayBeMp3, mp3Length } from "../../shared/mp3Length.ts";
import { type ByteSource, readWholeTiming, sourceOf } from "../../shared/videoTiming.ts";
import { readWavHeader, WAV_HEAD } from "../../shared/wavHeader.ts";
import type { Tools } from "./ffmpeg.ts";
import {
  checkFile,
  firstBytes,
  LITTLE_MEMORY,
  readPicture,
  readRecording,
  recordingInput,
} from "./media.ts";

const SOUND = { hasAudio: true, hasVideo: false, width: null, height: null };

/** Most files tell their length in headers that are read here; starting ffprobe takes far longer. */
export async function probe(tools: Tools, path: string): Promise<Probe> {
  const picture = await readPicture(path);
  if (picture) {
    const { width, height } = picture;
    return { durationSec: 0, hasAudio: false, hasVideo: false, width, height };
  }
  const head = await firstBytes(path, WAV_HEAD);
  const wav = readWavHeader(head, await checkFile(path));
  const soundSec = wav?.durationSec ?? (mayBeMp3(head) ? await readParts(path, mp3Length) : null);
  if (soundSec !== null) return { durationSec: soundSec, ...SOUND };
  const timing = await readParts(path, readWholeTiming);
  if (timing && timing.durationSec > 0) {
    const { durationSec, hasAudio, width, height } = timing;
    return { durationSec, hasAudio, hasVideo: true, width, height };
  }

  const { format, durationSec, video, sound } = await readRecording(tools, path);
  const told = video ? (video.durationSec ?? durationSec) : durationSec;
  const isGuess = format === "aac" || format === "mp3";
  return {
    durationSec: told === null || isGuess ? await countedLength(tools, path, video !== null) : told,
    hasAudio: sound !== null,
    hasVideo: video !== null,
    width: video?.width ?? null,
    height: video?.height ?? null,
  };
}

/** What the file tells by itself, whose parts are read as they are needed: it may be larger than the memory. */
async function readParts<Told>(
  path: string,
  read: (source: ByteSource) => Promise<Told>,
): Promise<Told> {
  const file = await open(path, "r");
  try {
    return await read(sourceOf(file, (await file.stat()).size));
  } finally {
    await file.close();
  }
}

/** The end of the last packet: what the file truly holds, at the price of reading all of it. */
async function countedLength(tools: Tools, path: string, isVideo: boolean): Promise<number> {
  let timeBase = 0;
  let end = 0;
  const listed = ["-map", isVideo ? "0:v:0" : "0:a:0", "-c", "copy", "-f", "framecrc", "-"];
  await tools.ffmpeg([...LITTLE_MEMORY, ...recordingInput(path), ...listed], {
    onLine(line) {
      const [, num, den] = /^#tb 0: (\d+)\/(\d+)/.exec(line) ?? [];
      if (den !== undefined) timeBase = Number(num) / Number(den);
      const [, start, length] = /^0, *-?\d+, *(-?\d+), *(\d+),/.exec(line) ?? [];
      if (length !== undefined) end = Math.max(end, Number(start) + Number(length));
    },
  });
  return end * timeBase;
}
