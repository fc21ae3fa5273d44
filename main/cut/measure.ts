import { open, realpath, stat } from "node:fs/promises";
import { join, resolve } from "node:path";
import { inParallel } from "../../shared/inParallel.ts";
import { mayBeMp3, mp3Length } from "../../shared/mp3Length.ts";
import { pictureKind } from "../../shared/pictureHeader.ts";
import { readWholeTiming, sourceOf } from "../../shared/videoTiming.ts";
import { readWavHeader, WAV_HEAD } from "../../shared/wavHeader.ts";
import { isLink } from "../store/within.ts";
import { tm } from "../strings/lookup.ts";
import type { CutRenderer } from "./client.ts";
import { showPath } from "./showPath.ts";

/** How long files of a show play, in seconds by their paths. What doesn't read is left out; a picture lasts 0 s. */
export type Measure = (root: string, paths: readonly string[]) => Promise<Record<string, number>>;

/** For each that doesn't tell its length by itself a program is started. */
const FILES_AT_ONCE = 6;

/** Reads each file once for as long as it stays as it is. */
export function createMeasure({ probe }: Pick<CutRenderer, "probe">): Measure {
  const known = new Map<string, { stamp: string; seconds: Promise<number> }>();

  async function read(file: string, size: number): Promise<number> {
    return (await toldLength(file, size)) ?? (await probe(file)).durationSec;
  }

  async function lengthOf(root: string, path: string): Promise<number | undefined> {
    const file = resolve(root, path);
    try {
      showPath(root, path);
      const found = await stat(file);
      if (!found.isFile()) return undefined;
      const stamp = [await realpath(file), found.mtimeMs, found.size].join(":");
      const reading = known.get(file);
      if (reading?.stamp === stamp) return await reading.seconds;
      const seconds = read(file, found.size);
      known.set(file, { stamp, seconds });
      return await seconds;
    } catch {
      known.delete(file);
      return undefined;
    }
  }

  return async (root, paths) => {
    // Away with its disk, a folder says nothing of its files.
    const media = join(root, "media");
    await realpath(isLink(media) ? media : root).catch(() => {
      throw new Error(tm("show.mediaElsewhere"));
    });
    const lengths = await inParallel([...new Set(paths)], FILES_AT_ONCE, async (path) => {
      const seconds = await lengthOf(root, path);
      return seconds === undefined ? [] : [[path, seconds]];
    });
    return Object.fromEntries(lengths.flat());
  };
}

/** What the file itself says: most do, and starting a program takes far longer. */
async function toldLength(path: string, size: number): Promise<number | null> {
  const file = await open(path, "r");
  try {
    const source = sourceOf(file, size);
    const head = await source.read(0, WAV_HEAD);
    if (pictureKind(head)) return 0;
    if (mayBeMp3(head)) return await mp3Length(source);
    const told = readWavHeader(head, size) ?? (await readWholeTiming(source));
    return told && told.durationSec > 0 ? told.durationSec : null;
  } finally {
    await file.close();
  }
}
