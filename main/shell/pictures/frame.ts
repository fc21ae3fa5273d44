import { execFile } from "node:child_process";
import type { JpegOptions } from "../types.ts";

const PATIENCE_MS = 20_000;
/** The second that the frame is chosen from: the first frame of all is often black. */
const FRAMES = 25;
/** Files of these kinds hold their own pictures; others, as playlists, would lead to further files. */
const FORMATS =
  "mov,matroska,webm,avi,mpegts,gif,png_pipe,jpeg_pipe,webp_pipe,tiff_pipe,bmp_pipe,image2";

/** A picture as large as that has a poster still. One of gigabytes would be held whole. */
const MEMORY = String(256 * 1024 * 1024);

/** A telling frame from the beginning of a film, or a picture of a kind that browsers don't read. */
export function frameOf(file: string, options: JpegOptions): Promise<Uint8Array | null> {
  // Square pixels, never larger than it is. At once: a file may claim pixels hundreds of times as wide as they are high.
  const fit = `min(1,${options.longestSide}/max(iw*sar,ih))`;
  const args = [
    ...["-v", "error", "-nostdin", "-protocol_whitelist", "file", "-format_whitelist", FORMATS],
    ...["-max_alloc", MEMORY, "-i", `file:${file}`, "-map", "0:v:0", "-frames:v", "1"],
    "-vf",
    [
      `scale='max(1,round(iw*sar*${fit}))':'max(1,round(ih*${fit}))'`,
      // It holds them all: small ones, or a file of a few hundred bytes would fill the memory.
      `thumbnail=${FRAMES}`,
    ].join(),
    ...["-q:v", String(stepOf(options.quality)), "-f", "mjpeg", "pipe:1"],
  ];
  return new Promise((resolve) => {
    execFile(
      "ffmpeg",
      args,
      { encoding: "buffer", timeout: PATIENCE_MS, maxBuffer: 64 * 1024 * 1024 },
      (error, jpeg) => resolve(error || jpeg.length === 0 ? null : jpeg),
    );
  });
}

/** The encoder has a scale of its own, on which 2 is the best. */
const stepOf = (quality: number): number => Math.round(2 + (100 - quality) / 9);
