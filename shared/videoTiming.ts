import { lettersAt, viewOf } from "./bytes.ts";

/** A clip's frame rate, frame count, length and size, read from the boxes of an MP4 or QuickTime file. */

export interface Rate {
  num: number;
  den: number;
}

export interface VideoTiming {
  /** Frames a second; null when none can be read. */
  rate: Rate | null;
  frames: number | null;
  durationSec: number;
  width: number | null;
  height: number | null;
  /** More than one frame lasts other than most do. */
  variable: boolean;
  hasAudio: boolean;
}

export interface ByteSource {
  size: number;
  /** At most the bytes that the file has there. */
  read(offset: number, length: number): Promise<Uint8Array>;
}

interface OpenFile {
  read(
    buffer: Uint8Array,
    offset: number,
    length: number,
    position: number,
  ): Promise<{ bytesRead: number }>;
}

export const sourceOf = (file: OpenFile, size: number): ByteSource => ({
  size,
  async read(offset, length) {
    const bytes = new Uint8Array(Math.max(0, Math.min(length, size - offset)));
    const { bytesRead } = await file.read(bytes, 0, bytes.length, offset);
    return bytes.subarray(0, bytesRead);
  },
});

export interface Box {
  type: string;
  start: number;
  body: number;
  end: number;
}

export interface Track {
  id: number | null;
  handler: string | null;
  timeScale: number;
  duration: number;
  width: number | null;
  height: number | null;
  runs: { count: number; duration: number }[];
}

const STANDARD: readonly Rate[] = [
  { num: 24000, den: 1001 },
  { num: 24, den: 1 },
  { num: 25, den: 1 },
  { num: 30000, den: 1001 },
  { num: 30, den: 1 },
  { num: 48000, den: 1001 },
  { num: 48, den: 1 },
  { num: 50, den: 1 },
  { num: 60000, den: 1001 },
  { num: 60, den: 1 },
  { num: 120000, den: 1001 },
  { num: 120, den: 1 },
];
const MIN_FPS = 1;
const MAX_FPS = 240;
const MAX_CHILDREN = 4096;
/** Tracks nest four deep; a file made to harm could nest by the million. */
const MAX_DEPTH = 16;
const MAX_STTS_BYTES = 8 * 1024 * 1024;
const CONTAINERS = new Set(["moov", "trak", "mdia", "minf", "stbl", "mvex", "edts"]);

const uint64 = (view: DataView, offset: number): number =>
  view.getUint32(offset) * 2 ** 32 + view.getUint32(offset + 4);

/** The boxes between two offsets. A malformed one ends the walk; those before it count. */
async function children(source: ByteSource, from: number, to: number): Promise<Box[]> {
  const boxes: Box[] = [];
  let start = from;
  while (to - start >= 8 && boxes.length < MAX_CHILDREN) {
    const bytes = await source.read(start, 16);
    if (bytes.length < 8) break;
    const view = viewOf(bytes);
    let size = view.getUint32(0);
    let headerSize = 8;
    if (size === 1) {
      if (bytes.length < 16) break;
      size = uint64(view, 8);
      headerSize = 16;
    } else if (size === 0) size = to - start;
    if (size < headerSize || start + size > to) break;
    const type = lettersAt(bytes, 4, 4);
    boxes.push({ type, start, body: start + headerSize, end: start + size });
    start += size;
  }
  return boxes;
}

const bodyOf = (source: ByteSource, box: Box, limit: number): Promise<Uint8Array> =>
  source.read(box.body, Math.min(limit, box.end - box.body));

/** The time scale and the duration that a movie or media header gives. */
async function header(source: ByteSource, box: Box) {
  const bytes = await bodyOf(source, box, 36);
  const view = viewOf(bytes);
  const long = bytes[0] === 1;
  if (bytes.length < (long ? 32 : 20)) return null;
  // A duration of ones only says that the writer did not know it.
  const isUnknown = long
    ? view.getUint32(24) === 0xffffffff && view.getUint32(28) === 0xffffffff
    : view.getUint32(16) === 0xffffffff;
  const duration = long ? uint64(view, 24) : view.getUint32(16);
  return { timeScale: view.getUint32(long ? 20 : 12), duration: isUnknown ? 0 : duration };
}

async function handlerType(source: ByteSource, hdlr: Box): Promise<string | null> {
  const bytes = await bodyOf(source, hdlr, 12);
  return bytes.length < 12 ? null : lettersAt(bytes, 8, 4);
}

/** What a track is for: "vide", "soun" and others. */
async function trackHandler(source: ByteSource, trak: Box): Promise<string | null> {
  const mdia = (await children(source, trak.body, trak.end)).find(({ type }) => type === "mdia");
  if (!mdia) return null;
  const hdlr = (await children(source, mdia.body, mdia.end)).find(({ type }) => type === "hdlr");
  return hdlr ? handlerType(source, hdlr) : null;
}

export async function readTrack(source: ByteSource, trak: Box): Promise<Track> {
  const track: Track = {
    id: null,
    handler: null,
    timeScale: 0,
    duration: 0,
    width: null,
    height: null,
    runs: [],
  };
  // One is enough: a file made to harm could hold thousands, each of a million runs.
  let hasRuns = false;
  const walk = async (parent: Box, depth: number): Promise<void> => {
    for (const box of await children(source, parent.body, parent.end)) {
      if (box.type === "tkhd") Object.assign(track, await trackHeader(source, box));
      else if (box.type === "mdhd") Object.assign(track, await header(source, box));
      else if (box.type === "hdlr" && parent.type === "mdia") {
        track.handler = await handlerType(source, box);
      } else if (box.type === "stts") {
        if (!hasRuns) track.runs = await sampleRuns(source, box);
        hasRuns = true;
      } else if (CONTAINERS.has(box.type) && depth < MAX_DEPTH) await walk(box, depth + 1);
    }
  };
  await walk(trak, 0);
  return track;
}

async function trackHeader(source: ByteSource, box: Box): Promise<Partial<Track>> {
  const bytes = await bodyOf(source, box, 96);
  const view = viewOf(bytes);
  const [idAt, widthAt] = bytes[0] === 1 ? [20, 88] : [12, 76];
  if (bytes.length < idAt + 4) return {};
  const id = view.getUint32(idAt);
  if (bytes.length < widthAt + 8) return { id };
  const width = view.getUint32(widthAt) / 65536;
  const height = view.getUint32(widthAt + 4) / 65536;
  return width > 0 && height > 0
    ? { id, width: Math.round(width), height: Math.round(height) }
    : { id };
}

async function sampleRuns(source: ByteSource, box: Box): Promise<Track["runs"]> {
  const bytes = await bodyOf(source, box, MAX_STTS_BYTES);
  if (bytes.length < 8) return [];
  const view = viewOf(bytes);
  const count = Math.min(view.getUint32(4), Math.floor((bytes.length - 8) / 8));
  return Array.from({ length: count }, (_, index) => ({
    count: view.getUint32(8 + 8 * index),
    duration: view.getUint32(12 + 8 * index),
  }));
}

/** The sample duration that a fragmented movie's tracks take when nothing else is said, by track id. */
async function trexDefaults(source: ByteSource, moov: Box): Promise<Map<number, number>> {
  const defaults = new Map<number, number>();
  for (const mvex of await children(source, moov.body, moov.end)) {
    if (mvex.type !== "mvex") continue;
    for (const trex of await children(source, mvex.body, mvex.end)) {
      if (trex.type !== "trex") continue;
      const bytes = await bodyOf(source, trex, 16);
      if (bytes.length < 16) continue;
      const view = viewOf(bytes);
      defaults.set(view.getUint32(4), view.getUint32(12));
    }
  }
  return defaults;
}

interface Movie {
  timing: VideoTiming;
  /** How long it plays by its own header; 0 when that says nothing. */
  playedSec: number;
}

const secondsOf = (clock: { timeScale: number; duration: number } | null): number =>
  clock && clock.timeScale > 0 ? clock.duration / clock.timeScale : 0;

async function readMovie(source: ByteSource): Promise<Movie | null> {
  const moov = (await children(source, 0, source.size)).find(({ type }) => type === "moov");
  if (!moov) return null;
  let playedSec = 0;
  let track: Track | null = null;
  let hasAudio = false;
  for (const box of await children(source, moov.body, moov.end)) {
    if (box.type === "mvhd") playedSec = secondsOf(await header(source, box));
    if (box.type !== "trak") continue;
    const handler = await trackHandler(source, box);
    if (handler === "soun") hasAudio = true;
    if (handler === "vide" && !track) track = await readTrack(source, box);
  }
  if (!track || track.timeScale === 0) return null;

  const { timeScale } = track;
  const counted = countFrames(track.runs);
  let rate: Rate | null = null;
  if (counted) {
    const { frames, ticks, common, commonFrames } = counted;
    rate =
      commonFrames * 2 >= frames
        ? measuredRate(timeScale, common)
        : measuredRate(timeScale * frames, ticks);
  } else if (track.id !== null) {
    rate = measuredRate(timeScale, (await trexDefaults(source, moov)).get(track.id) ?? 0);
  }
  const ticks = track.duration || (counted?.ticks ?? 0);
  const timing: VideoTiming = {
    rate,
    frames: counted?.frames ?? null,
    durationSec: ticks > 0 ? ticks / timeScale : playedSec,
    width: track.width,
    height: track.height,
    variable: counted !== null && counted.frames - counted.commonFrames > 1,
    hasAudio,
  };
  return { timing, playedSec };
}

export const readVideoTiming = async (source: ByteSource): Promise<VideoTiming | null> =>
  (await readMovie(source))?.timing ?? null;

/**
 * The timing of a clip that plays all it holds. One that was trimmed on a phone keeps what it no longer shows, and its
 * track still counts that: null, for the headers alone can't tell its length.
 */
export async function readWholeTiming(source: ByteSource): Promise<VideoTiming | null> {
  const movie = await readMovie(source);
  if (!movie) return null;
  const { timing, playedSec } = movie;
  const isTrimmed = playedSec > 0 && timing.durationSec - playedSec > 0.05;
  return isTrimmed ? null : timing;
}

/** All frames with the time they take, and the duration that most of them have. */
function countFrames(runs: Track["runs"]) {
  let frames = 0;
  let ticks = 0;
  const byDuration = new Map<number, number>();
  for (const { count, duration } of runs) {
    if (count === 0 || duration === 0) continue;
    frames += count;
    ticks += count * duration;
    byDuration.set(duration, (byDuration.get(duration) ?? 0) + count);
  }
  let common = 0;
  let commonFrames = 0;
  for (const [duration, count] of byDuration) {
    if (count > commonFrames || (count === commonFrames && duration < common)) {
      common = duration;
      commonFrames = count;
    }
  }
  return frames > 0 ? { frames, ticks, common, commonFrames } : null;
}

/** The rate of `num` time units a second at `den` units a frame: a standard one when it is as good as that. */
export function measuredRate(num: number, den: number): Rate | null {
  if (!Number.isFinite(num) || !Number.isFinite(den) || num <= 0 || den <= 0) return null;
  const fps = num / den;
  if (fps < MIN_FPS || fps > MAX_FPS) return null;
  const standard = STANDARD.find((rate) => Math.abs(rate.num / rate.den / fps - 1) < 1e-4);
  if (standard) return standard;
  return Number.isInteger(num) && Number.isInteger(den) ? reduced(num, den) : rateOf(fps);
}

function rateOf(fps: number): Rate {
  const standard = STANDARD.find((rate) => Math.abs(rate.num / rate.den - fps) <= 0.0051);
  return standard ?? reduced(Math.round(fps * 1000), 1000);
}

function reduced(num: number, den: number): Rate {
  let [a, b] = [num, den];
  while (b > 0) [a, b] = [b, a % b];
  return { num: num / a, den: den / a };
}
