import { readFileSync, statSync } from "node:fs";
import type { Take, TakeOutput } from "../../shared/records.ts";
import { type MediaKind, sniff } from "../providers/sniff.ts";
import { holds } from "../store/media.ts";
import type { ProjectStore } from "../store/store.ts";
import { withinFolder } from "../store/within.ts";
import { isCutShort, isWhole, misfit } from "./misfit.ts";

/** What a folder holds already where the outputs of takes go. The show may come from anybody. */

/** The media folder of the takes. */
export const LAB = "lab";
const EXTENSIONS: readonly MediaKind["ext"][] = ["png", "jpg", "webp", "mov", "mp4", "mp3", "wav"];

/** One look through a folder: hundreds of files that are all but endless would hold up the desk, and fill its memory. */
export interface Look {
  /** How many bytes it still reads. */
  left: number;
}

const MOST_READ = 1_200_000_000;

export const newLook = (): Look => ({ left: MOST_READ });

/** A file that can't be read now is none. */
function contentOf(file: string): Uint8Array | undefined {
  try {
    return readFileSync(file);
  } catch {
    return undefined;
  }
}

/** What lies in the folder as the take's output, and can be used as such. "unread": that is left to the next look. */
export function outputOf(
  store: ProjectStore,
  { id, kind }: Take,
  look: Look,
): TakeOutput | "unread" | undefined {
  for (const ext of EXTENSIONS) {
    const path = `media/${LAB}/${id}.${ext}`;
    if (!store.hasMedia(path)) continue;
    const { size } = statSync(store.p(path));
    // No output is as large.
    if (size > MOST_READ) continue;
    if (size > look.left) return "unread";
    look.left -= size;
    const data = contentOf(store.p(path));
    const came = data && !misfit(kind, data) && !isCutShort(data) && sniff(data);
    if (came) return { path, mediaType: came.mediaType };
  }
  return undefined;
}

/**
 * Whether an output would take the place of a file that is none of this show's: its media folder may lead to another one's,
 * and a take have the id of one there. A damaged file is no loss, and may be this take's own, with the media on another disk.
 */
export function replacesAnothers(store: ProjectStore, path: string, output: Uint8Array): boolean {
  const file = store.p(path);
  if (withinFolder(store.root, path) || !store.hasMedia(path) || holds(file, output)) return false;
  const there = statSync(file).size > MOST_READ ? undefined : contentOf(file);
  return !there || isWhole(there);
}
