/** The chains of ffmpeg filters that turn a clip or a picture into frames of the movie. */
import type { FastStretch } from "../../../shared/cut/timing.ts";
import type { ClipPart, StillPart } from "../../../shared/renderSpec.ts";
import { type Picture, recordingInput, type VideoTrack } from "../media.ts";

export interface FrameSize {
  width: number;
  height: number;
}

/** Clocks in files are rounded, some to milliseconds: a frame this early is still the one meant. */
const SLACK_SEC = 0.001;
/** How far a picture is pushed in: a little more each second, and never so far that it grows soft. */
const PUSH = { perSec: 0.015, most: 0.12 };

const fixed = (value: number) => value.toFixed(6);

/** Reads a video from the frame on that it can be decoded from: what stands at a time may be far older. */
export const videoFrom = (path: string, inSec: number): string[] => [
  ...["-noaccurate_seek", "-ss", fixed(inSec)],
  ...[...recordingInput(path), "-map", "0:V:0"],
];

/**
 * Frames of a clip that is read from its in point: each shows what the clip shows at that moment of
 * the movie, and the last one before the out point stays for as long as it is asked to.
 */
export function clipFrames(
  { inSec, durationSec, fast }: Pick<ClipPart, "inSec" | "durationSec" | "fast">,
  fps: number,
): string[] {
  return [
    "settb=1/1000000",
    // A picture may begin later than its file: until then its first frame stands.
    "setpts='if(N,PTS,min(PTS,0))'",
    `trim=end=${fixed(Math.max(durationSec - SLACK_SEC, SLACK_SEC))}`,
    `setpts='(${fast ? playedAt(fast, inSec) : "T"}-${SLACK_SEC})/TB'`,
    `fps=${fps}:round=up`,
    "tpad=stop=-1:stop_mode=clone",
    "trim=start_pts=0",
    `setpts=N/${fps}/TB`,
  ];
}

/** When the frame is shown that stands T seconds after the in point. */
function playedAt({ fromSec, toSec, rate }: FastStretch, inSec: number): string {
  const [from, to] = [fromSec - inSec, toSec - inSec];
  const saved = (to - from) * (1 - 1 / rate);
  const within = `${fixed(from)}+(T-${fixed(from)})/${rate}`;
  return `if(lt(T,${fixed(from)}),T,if(lt(T,${fixed(to)}),${within},T-${fixed(saved)}))`;
}

/** Fills the frame: what has another shape loses its edges. */
function fill({ width, height }: FrameSize, colours: string): string[] {
  const grown = `max(${width}/(iw*sar),${height}/ih)`;
  return [
    `scale=w='max(${width},2*round(iw*sar*${grown}/2))':h='max(${height},2*round(ih*${grown}/2))':flags=bicubic${colours}`,
    `crop=${width}:${height}`,
    "setsar=1",
  ];
}

/** All movies carry the colours of high definition; ffmpeg would write those of old television. */
const OUT_COLOURS = "out_color_matrix=bt709:out_range=tv";

/** Says which colours a video has when its file does not. */
function sourceColours({ colourMatrix, width, height }: VideoTrack): string {
  if (colourMatrix) return "";
  // Players take a small video without a mark for old television, and a large one for the new.
  const isSmall = Math.max(width, height) < 1280 && height <= 576;
  return `:in_color_matrix=${isSmall ? "bt601" : "bt709"}`;
}

/** Brings high dynamic range to what all screens show; white stays white, and what is brighter joins it. */
const TO_SDR = [
  ...["zscale=t=linear:npl=203", "format=gbrpf32le", "zscale=p=bt709"],
  ...["tonemap=mobius:param=0.8:desat=0", "zscale=t=bt709:m=bt709:r=tv"],
];

export function clipLook(video: VideoTrack, frame: FrameSize, flip: boolean): string[] {
  const flipped = flip ? ["hflip"] : [];
  if (video.hdr) return [...fill(frame, ""), ...TO_SDR, ...flipped, "format=yuv420p"];
  const source = sourceColours(video);
  const isHd = video.colourMatrix === "bt709" || source.endsWith("bt709");
  const hasSize = video.width === frame.width && video.height === frame.height;
  const fitsAlready = isHd && !video.fullRange && hasSize;
  const colours = fitsAlready ? "" : `${source}:${OUT_COLOURS}`;
  return [...fill(frame, colours), ...flipped, "format=yuv420p"];
}

/** A frame as JPEG keeps it: square pixels, and the colours that every JPEG has. */
export const photoLook = (video: VideoTrack): string[] => [
  ...(video.hdr ? TO_SDR : []),
  `scale=w=iw*sar:h=ih${sourceColours(video)}:out_color_matrix=bt601:out_range=pc`,
  "format=yuvj420p",
];

/** Turns a picture as its header says: ffmpeg knows of it in one of three kinds of file. */
const UPRIGHT: Record<number, string[]> = {
  2: ["hflip"],
  3: ["hflip", "vflip"],
  4: ["vflip"],
  5: ["transpose=cclock_flip"],
  6: ["transpose=clock"],
  7: ["transpose=clock_flip"],
  8: ["transpose=cclock"],
};

export function stillFrames(
  part: StillPart,
  picture: Picture,
  frame: FrameSize,
  { fps, frames }: { fps: number; frames: number },
): string[] {
  return [
    ...(UPRIGHT[picture.orientation] ?? []),
    // What is see-through would show whatever colour its maker left there: it lies on black.
    "format=gbrap",
    "premultiply=inplace=1",
    "format=gbrp",
    ...fill(frame, `:${OUT_COLOURS}`),
    ...(part.flip ? ["hflip"] : []),
    "format=yuv420p",
    "loop=loop=-1:size=1",
    `settb=1/${fps}`,
    "setpts=N",
    ...(part.motion === "push" ? [push(frame, frames, part.durationSec)] : []),
  ];
}

/** Moves the frame's corners outward by fractions of a pixel, which no crop can do. */
function push({ width, height }: FrameSize, frames: number, seconds: number): string {
  const grown = Math.min(PUSH.most, PUSH.perSec * seconds);
  const inset = `(1-1/(1+${fixed(grown)}*on/${Math.max(1, frames - 1)}))/2`;
  const [left, top] = [`${width}*${inset}`, `${height}*${inset}`];
  const [right, bottom] = [`${width}-${left}`, `${height}-${top}`];
  const corners = [left, top, right, top, left, bottom, right, bottom]
    .map((value, index) => `${index % 2 ? "y" : "x"}${Math.floor(index / 2)}='${value}'`)
    .join(":");
  return `perspective=${corners}:interpolation=cubic:sense=source:eval=frame`;
}

export function bars(height: number): string[] {
  const bar = (y: string) => `drawbox=x=0:y=${y}:w=iw:h=${height}:color=black:t=fill`;
  return height > 0 ? [bar("0"), bar(`ih-${height}`)] : [];
}
