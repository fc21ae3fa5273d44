/**
 * Encodes the movie's parts side by side, each to exactly the frames that it covers, and with
 * settings so alike that they join without being encoded again. The work and the memory for a part
 * don't depend on how many others there are.
 */
import {
  type ClipPart,
  frameSpans,
  type PicturePart,
  type RenderSpec,
  type StillPart,
  shownSec,
} from "../../../shared/renderSpec.ts";
import { writeFrames } from "../ffmpeg.ts";
import type { RenderJob, Stretch } from "../job.ts";
import type { Lettering } from "../lettering/lettering.ts";
import { blame, pictureInput, readPicture, unusable } from "../media.ts";
import { inParallel } from "../parallel.ts";
import { bars, clipFrames, clipLook, stillFrames, videoFrom } from "./filters.ts";

/** What a frame lasts on the movie's clock. */
export const TICKS = 1000;
/**
 * Each encoder holds some 450 MB of large frames, most of them whatever its threads: a second one
 * keeps the cores busy while the first begins and ends a part, and more would only take memory.
 */
const AT_ONCE = 2;
/** The same on every machine, since the picture depends on it a little, and the memory too. */
const THREADS = 6;

/** The same for every part: parts join only when their streams are described alike. */
export const ENCODER = [
  ...["-c:v", "libx264", "-preset", "faster", "-crf", "18", "-profile:v", "high"],
  ...["-pix_fmt", "yuv420p"],
];

/** How a part's frames are made: what ffmpeg reads, and what it does to that. */
interface Source {
  input: string[];
  filters: string[];
}

export const movieFrames = ({ picture, fps }: RenderSpec): number =>
  frameSpans(picture.map(shownSec), fps).at(-1)?.to ?? 0;

/** Answers the parts' files in the order in which they play. */
export async function encodePicture(
  job: RenderJob,
  lettering: Lettering,
  onFrames: (encoded: number) => void,
): Promise<string[]> {
  const { picture, fps } = job.spec;
  const spans = frameSpans(picture.map(shownSec), fps);
  const stretches = picture
    .map((part, index) => ({ part, index, ...(spans[index] ?? { from: 0, to: 0 }) }))
    .filter(({ from, to }) => to > from);
  // The longest first: a long part that begins last would keep one core busy and the others idle.
  const byLength = stretches.toSorted((a, b) => b.to - b.from - (a.to - a.from));

  const encoded = new Map<number, number>();
  await inParallel(job.stop, byLength, AT_ONCE, async (stretch) => {
    await encodeStretch(job, lettering, stretch, (frames) => {
      encoded.set(stretch.index, frames);
      onFrames([...encoded.values()].reduce((sum, count) => sum + count, 0));
    });
  });
  return stretches.map(fileOf);
}

const fileOf = ({ index }: Pick<Stretch, "index">): string => `part-${index}.mp4`;

async function encodeStretch(
  job: RenderJob,
  lettering: Lettering,
  stretch: Stretch,
  onFrames: (encoded: number) => void,
): Promise<void> {
  const { spec, tools, folder } = job;
  const frames = stretch.to - stretch.from;
  const words = await lettering.filtersFor(stretch);
  const barred = stretch.part.kind === "card" ? [] : bars(spec.letterboxBar ?? 0);
  const { input, filters } = await sourceOf(job, stretch.part, frames);
  const chain = [...filters, ...barred, ...words].join(",");
  // A clip that ends early for being damaged must not pass for a short one.
  const args = ["-xerror", ...input, "-an", "-sn", "-dn", "-map_metadata", "-1", "-vf", chain];
  const output = ["-frames:v", String(frames), ...encoding(spec.fps), fileOf(stretch)];
  const file = "path" in stretch.part ? stretch.part.path : null;
  const written = await writeFrames(tools, [...args, ...output], { cwd: folder, onFrames }).catch(
    file === null ? null : blame(file, "can't be shown"),
  );
  if (file !== null && written !== frames) {
    throw unusable(file, "can't be shown: it holds no picture");
  }
}

async function sourceOf(job: RenderJob, part: PicturePart, frames: number): Promise<Source> {
  switch (part.kind) {
    case "clip":
      return clipSource(job, part);
    case "still":
      return stillSource(job, part, frames);
    default: {
      const { width, height, fps } = job.spec;
      const colour = part.kind === "card" ? "black" : "0x1b1d20";
      const plain = `color=c=${colour}:s=${width}x${height}:r=${fps}`;
      return { input: ["-f", "lavfi", "-i", plain], filters: ["format=yuv420p"] };
    }
  }
}

async function clipSource(job: RenderJob, part: ClipPart): Promise<Source> {
  const { spec } = job;
  const { video } = await job.recordingOf(part.path);
  if (!video) throw unusable(part.path, "can't be shown: it holds no video");
  return {
    // A decoder keeps some frames for each of its threads, and encoding takes longer anyway.
    input: ["-threads", "2", ...videoFrom(part.path, part.inSec)],
    filters: [...clipFrames(part, spec.fps), ...clipLook(video, spec, part.flip === true)],
  };
}

async function stillSource(job: RenderJob, part: StillPart, frames: number): Promise<Source> {
  const picture = await readPicture(part.path);
  if (!picture) throw unusable(part.path, "can't be shown: it is no PNG, JPEG or WebP picture");
  return {
    input: ["-noautorotate", ...pictureInput(picture)],
    filters: stillFrames(part, picture, job.spec, { fps: job.spec.fps, frames }),
  };
}

const encoding = (fps: number): string[] => [
  ...ENCODER,
  ...["-threads", String(THREADS), "-filter_threads", "4"],
  ...["-r", String(fps), "-g", String(fps), "-video_track_timescale", String(fps * TICKS)],
  ...["-color_primaries", "bt709", "-color_trc", "bt709", "-colorspace", "bt709"],
  ...["-color_range", "tv"],
];
