import { existsSync } from "node:fs";
import { open, stat } from "node:fs/promises";
import { readVideoTiming, sourceOf, type VideoTiming } from "../../shared/videoTiming.ts";
import { inside } from "../store/within.ts";

/** The timing of a folder's clips. Only their headers are read, once for as long as a file stays as it is. */

export type TimingReader = (root: string, path: string) => Promise<VideoTiming | null>;

export function createTimingReader(read = fileTiming): TimingReader {
  const known = new Map<string, { stamp: string; timing: VideoTiming | null }>();
  return async (root, path) => {
    const file = inside(root, path);
    if (file === null || !existsSync(file)) return null;
    const found = await stat(file);
    if (!found.isFile()) return null;
    const stamp = `${found.size}:${found.mtimeMs}`;
    const cached = known.get(file);
    if (cached?.stamp === stamp) return cached.timing;
    const timing = await read(file);
    known.set(file, { stamp, timing });
    return timing;
  };
}

/** Null for whatever is no movie, or can't be read. */
export async function fileTiming(path: string): Promise<VideoTiming | null> {
  try {
    const file = await open(path, "r");
    try {
      return await readVideoTiming(sourceOf(file, (await file.stat()).size));
    } finally {
      await file.close().catch(() => {});
    }
  } catch {
    return null;
  }
}
