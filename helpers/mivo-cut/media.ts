/**
 * Opens what the creator's folder holds. A folder may come from somebody else, so a file is taken
 * for what its bytes are and never for what its name says: a playlist named ".mp4" would have
 * ffmpeg read other files.
 */
import { open, readFile, stat } from "node:fs/promises";
import { inflateSync } from "node:zlib";
import { type PictureSize, pictureKind, pictureSize } from "../../shared/pictureHeader.ts";
import { MOST_PICTURE_BYTES } from "../../shared/takes/ownPictures.ts";
import { readWavHeader, WAV_HEAD } from "../../shared/wavHeader.ts";
import { ToolFailure, type Tools } from "./ffmpeg.ts";

const MOVIE_FORMATS = "mov,matroska,webm,wav,mp3,aac,aiff,flac";

/** The options that stand before a file of the creator's, with the file itself. */
export const recordingInput = (path: string): string[] => [
  "-protocol_whitelist",
  "file",
  "-format_whitelist",
  MOVIE_FORMATS,
  "-i",
  `file:${path}`,
];

/** Has a program that only looks at a recording not gather there whatever comes behind its sound. */
export const LITTLE_MEMORY = ["-max_alloc", String(128 * 1024 * 1024)];

export const pictureInput = ({ type, path }: Picture): string[] => [
  "-protocol_whitelist",
  "file",
  "-f",
  `${type}_pipe`,
  "-i",
  `file:${path}`,
];

export interface Picture extends PictureSize {
  path: string;
}

export interface VideoTrack {
  /** As shown, upright. */
  width: number;
  height: number;
  durationSec: number | null;
  /** The matrix that its colours were written with, where it says so. */
  colourMatrix: string | null;
  /** Its greys go from 0 to 255, where television's go from 16 to 235. */
  fullRange: boolean;
  /** High dynamic range, as phones film it: shown as it is, it looks washed out. */
  hdr: boolean;
}

export interface Recording {
  path: string;
  format: string;
  /** Its header gives no length, so nothing tells whether the file is whole. */
  isStreamed: boolean;
  durationSec: number | null;
  video: VideoTrack | null;
  sound: { channels: number } | null;
}

/** Tells the creator of a file that the work can't go on with. */
export const unusable = (path: string, why: string): Error =>
  new Error(`${path} ${why}. Put a good file in its place, or choose another one.`);

/** The same for a file at which ffmpeg failed. */
export const blame =
  (path: string, why: string) =>
  (error: unknown): never => {
    throw error instanceof ToolFailure ? unusable(path, `${why}: ${error.cause}`) : error;
  };

/** Fails unless a file stands there that holds something. */
export async function checkFile(path: string): Promise<number> {
  const found = await stat(path).catch((error: NodeJS.ErrnoException) => {
    const isMissing = error.code === "ENOENT" || error.code === "ENOTDIR";
    throw unusable(path, isMissing ? "is missing" : `can't be read: ${error.code}`);
  });
  if (!found.isFile()) throw unusable(path, "is no file");
  if (found.size === 0) throw unusable(path, "is empty");
  return found.size;
}

export async function firstBytes(path: string, length: number): Promise<Buffer> {
  const file = await open(path, "r");
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, 0);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

/** The picture that a file holds; null when it holds something else. */
export async function readPicture(path: string): Promise<Picture | null> {
  const bytes = await checkFile(path);
  const type = pictureKind(await firstBytes(path, 16));
  if (!type) return null;
  if (bytes > MOST_PICTURE_BYTES) throw unusable(path, "can't be shown: it is larger than 64 MB");
  const size = pictureSize(await readFile(path), (parts, limit) =>
    inflateSync(Buffer.concat(parts), { maxOutputLength: limit }),
  );
  // A decoder would fill what is missing with grey.
  if (!size) throw unusable(path, "can't be shown: the picture is damaged or not whole");
  return { path, ...size };
}

interface ProbedStream {
  codec_type?: string;
  width?: number;
  height?: number;
  channels?: number;
  pix_fmt?: string;
  color_space?: string;
  color_range?: string;
  color_transfer?: string;
  duration?: string;
  tags?: Record<string, string>;
  disposition?: { attached_pic?: number };
  side_data_list?: { rotation?: number }[];
}

export async function readRecording(tools: Tools, path: string): Promise<Recording> {
  const size = await checkFile(path);
  const answer = await tools
    .ffprobe([
      ...[...LITTLE_MEMORY, "-show_format", "-show_streams", "-of", "json"],
      ...recordingInput(path),
    ])
    .catch((error) => {
      if (!(error instanceof ToolFailure)) throw error;
      throw unusable(path, "is no video or sound that can be read");
    });
  const { format, streams = [] }: { format?: Record<string, string>; streams?: ProbedStream[] } =
    JSON.parse(answer.toString("utf8"));
  // The cover of a song is a video track to ffmpeg.
  const video = streams.find((s) => s.codec_type === "video" && !s.disposition?.attached_pic);
  const sound = streams.find((s) => s.codec_type === "audio" && (s.channels ?? 0) > 0);
  return {
    path,
    format: format?.format_name ?? "",
    isStreamed: readWavHeader(await firstBytes(path, WAV_HEAD), size)?.isStreamed === true,
    durationSec: seconds(format?.duration),
    video: video?.width && video.height ? videoTrack(video, video.width, video.height) : null,
    sound: sound ? { channels: sound.channels ?? 0 } : null,
  };
}

function videoTrack(stream: ProbedStream, width: number, height: number): VideoTrack {
  const turn = stream.side_data_list?.find(({ rotation }) => rotation !== undefined)?.rotation ?? 0;
  const isOnItsSide = Math.abs(turn) % 180 === 90;
  const matrix = stream.color_space;
  return {
    width: isOnItsSide ? height : width,
    height: isOnItsSide ? width : height,
    durationSec: seconds(stream.duration) ?? clockSeconds(stream.tags?.DURATION),
    colourMatrix: matrix && matrix !== "unknown" ? matrix : null,
    hdr: ["arib-std-b67", "smpte2084"].includes(stream.color_transfer ?? ""),
    fullRange: stream.color_range === "pc" || stream.pix_fmt?.startsWith("yuvj") === true,
  };
}

function seconds(text: string | undefined): number | null {
  const value = Number(text ?? Number.NaN);
  return Number.isFinite(value) && value > 0 ? value : null;
}

/** Matroska tells a track's length as 00:00:04.500000000. */
function clockSeconds(text: string | undefined): number | null {
  const [, hours, minutes, secs] = /^(\d+):(\d\d):(\d\d\.\d+)$/.exec(text ?? "") ?? [];
  return secs === undefined ? null : Number(hours) * 3600 + Number(minutes) * 60 + Number(secs);
}
