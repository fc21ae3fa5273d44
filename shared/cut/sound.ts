import type { Shot, Take } from "../records.ts";
import type { SoundEntry } from "../renderSpec.ts";
import {
  isRevoiced,
  lineText,
  readCounts,
  readDrives,
  revoiceStale,
  saidInClip,
  saidInSync,
} from "../shots/freshness.ts";
import { landedPath, landedTake } from "../takes/landed.ts";
import { own } from "../values.ts";
import { spedUp } from "./timing.ts";

/** Which clip a shot plays in the cut, and what is heard with it. */

/** The level of clips' own sound where the episode sets none. */
export const CLIP_LEVEL = 0.7;
/** How far a clip's own sound reaches before its in point and after its out point, in seconds. */
export const CLIP_OVERLAP = 0.35;

/** Measured seconds by folder path. */
export type Lengths = Readonly<Record<string, number>>;

export function cutClip(
  shot: Shot,
  takes: readonly Take[],
  lengths: Lengths,
): { path: string; sec: number } | undefined {
  if (shot.still) return undefined;
  const attached = shot.attached?.kind === "video" ? shot.attached.path : undefined;
  const path = landedPath(takes, shot.selectedTake) ?? attached;
  const sec = path ? own(lengths, path) : undefined;
  return path && sec && Number.isFinite(sec) && sec > 0 ? { path, sec } : undefined;
}

export interface Hearing {
  /** The line is heard from the clip itself. */
  inClip: boolean;
  /** The file of the voice that reads the line. */
  read: string | undefined;
  /** The clip was made to that read. */
  driven: boolean;
  /** The read gives the clip's words a new voice. */
  revoiced: boolean;
  /** The clip plays what else it sounds like. */
  clipSound: boolean;
}

/** What a shot sounds like. `clip` is the file that it plays; on the board only reads are heard. */
export function shotHearing(
  shot: Shot,
  takes: readonly Take[],
  clip: string | undefined,
  board = false,
): Hearing {
  const plays = !board && Boolean(clip);
  const inClip = plays && saidInClip(shot, takes);
  const isRead = lineText(shot) !== "" && !inClip && !revoiceStale(shot, takes);
  const read = isRead && readCounts(shot, takes) ? landedPath(takes, shot.read) : undefined;
  const driven = !board && read !== undefined && readDrives(shot, takes);
  const revoiced = plays && read !== undefined && !driven && isRevoiced(shot, takes);
  const { params, links } = landedTake(takes, shot.selectedTake) ?? {};
  // Somebody is heard in a clip that was filmed in sync: words that the shot may no longer have.
  const speaks = saidInSync(shot) || links?.role === "lips";
  const clipSound = plays && !inClip && Boolean(params?.audio) && (!speaks || revoiced) && !driven;
  return { inClip, read, driven, revoiced, clipSound };
}

/** Whether the shot's chosen clip plays its own sound in the cut. */
export const clipSoundOf = (shot: Shot, takes: readonly Take[], lengths: Lengths): boolean =>
  shotHearing(shot, takes, cutClip(shot, takes, lengths)?.path).clipSound;

/** The shot's share of its clip's own sound. */
export function ownSoundOf(shot: Shot): number {
  const share = shot.edit?.ownSound;
  return typeof share === "number" && Number.isFinite(share) ? Math.max(0, Math.min(share, 1)) : 1;
}

/** How long an entry sounds in the movie. */
export const placedSec = (entry: SoundEntry): number => spedUp(entry.durationSec, entry.fast);
