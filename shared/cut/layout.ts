import type { Sequence, Shot, Take } from "../records.ts";
import type { Caption } from "../renderSpec.ts";
import { lineText } from "../shots/freshness.ts";
import { own } from "../values.ts";
import {
  type HeardLine,
  musicEdges,
  musicEntries,
  musicScenes,
  musicSpans,
  type Span,
} from "./music.ts";
import {
  CLIP_OVERLAP,
  cutClip,
  type Hearing,
  type Lengths,
  ownSoundOf,
  shotHearing,
} from "./sound.ts";
import {
  type ClipRange,
  clipRange,
  type FastStretch,
  FPS,
  fastStretch,
  given,
  playedSec,
  spedUp,
} from "./timing.ts";

/**
 * Where an episode's shots, lines, clips' own sound and music sit on its movie's timeline, in seconds.
 *
 * The order in which sums are taken here is part of the rule: a hash of these numbers, down to their last digit,
 * tells whether a movie is current.
 */

/** How long a shot stays on after its line. */
const LINE_BEAT = 0.3;

const positive = (value: number | undefined): number => given(value) ?? 0;

export interface PlacedSound {
  path: string;
  atSec: number;
  /** Where in its file it starts. */
  inSec: number;
  /** Source seconds. */
  durationSec: number;
}

/** A line as it is heard, read or from the clip. */
interface PlacedLine extends PlacedSound {
  endSec: number;
}

/** What a clip sounds like beside its line. It leads into the shot, and rings on after it. */
interface OwnSound extends PlacedSound {
  leadSec: number;
  tailSec: number;
  /** The shot's share of it, from 0 to 1. */
  share: number;
  fast?: FastStretch;
}

export interface PlacedClip {
  path: string;
  /** The length of the file. */
  sec: number;
  range: ClipRange;
  fast?: FastStretch;
  /** How long the last frame stays. */
  holdSec: number;
}

export interface PlacedShot {
  shot: Shot;
  /** The shot's number in the episode, from 1. */
  n: number;
  startSec: number;
  /** 0 for a shot that takes no time: the movie has no picture of it. */
  lengthSec: number;
  hearing: Hearing;
  clip?: PlacedClip;
  line?: PlacedLine;
  ownSound?: OwnSound;
  /** The line as it is written, also when nothing reads it. */
  caption?: Caption;
}

export interface EpisodeLayout {
  shots: PlacedShot[];
  endSec: number;
  /** Where music plays once the episode has any, and which of these spans start or stop on a cut. */
  music: Span[];
  musicEdges: { cutIn: boolean; cutOut: boolean }[];
}

export interface LayoutInput {
  takes: readonly Take[];
  lengths: Lengths;
  /** Every shot's picture for its planned time, with the lines read over it. */
  board: boolean;
  /** The crew's cut trims clips to the plan. */
  toPlan: boolean;
}

export function layoutEpisode(sequences: readonly Sequence[], from: LayoutInput): EpisodeLayout {
  const { scenes, of } = musicScenes(sequences);
  const starts: (number | undefined)[] = scenes.map(() => undefined);
  const ends = [...starts];
  const heard: HeardLine[] = [];
  const shots: PlacedShot[] = [];
  let cursor = 0;
  for (const [s, sequence] of sequences.entries()) {
    const scene = of[s] ?? 0;
    // A scene whose file was edited by hand may have none.
    for (const shot of sequence.shots ?? []) {
      starts[scene] ??= cursor;
      const placed = placeShot(shot, shots.length + 1, cursor, from);
      shots.push(placed);
      if (placed.line) heard.push({ scene, text: lineText(shot), endSec: placed.line.endSec });
      if (placed.lengthSec === 0) continue;
      cursor += placed.lengthSec;
      ends[scene] = cursor;
    }
  }

  const endSec = Math.max(cursor, ...shots.flatMap(soundEnds));
  holdLastPicture(shots, endSec - cursor);
  const music = musicSpans(scenes, starts, ends, cursor, endSec, musicEntries(scenes, heard));
  return {
    shots,
    endSec,
    music,
    musicEdges: musicEdges(scenes, music, starts, ends, endSec),
  };
}

function placeShot(shot: Shot, n: number, startSec: number, from: LayoutInput): PlacedShot {
  const { takes, lengths, board, toPlan } = from;
  const file = board ? undefined : cutClip(shot, takes, lengths);
  const hearing = shotHearing(shot, takes, file?.path, board);
  const readSec = hearing.read ? positive(own(lengths, hearing.read)) : 0;
  // A clip and a read that were made to each other are trimmed as one.
  const aligned = hearing.driven || hearing.revoiced;
  // A delay set for a read that is no longer heard must not shift the clip's own line.
  const delaySec = aligned || hearing.inClip ? 0 : positive(shot.edit?.lineDelaySec);
  const holdSec = board ? 0 : positive(shot.edit?.holdFrames) / FPS;
  const runsOn = !board && Boolean(shot.edit?.lineUnderNext);

  const waits = readSec > 0 && !aligned && !runsOn;
  const lineSec = waits ? delaySec + readSec + LINE_BEAT : 0;
  const range = file && clipRange(shot, file.sec, { toPlan, lineSec, driven: aligned });
  const fast = range && fastStretch(shot, range, { sync: aligned || hearing.inClip });
  const shownSec = range ? playedSec(range, fast) : positive(shot.durationSec);

  const readIn = range && aligned ? Math.min(range.inSec, readSec) : 0;
  const readEnd = range && hearing.revoiced ? Math.min(readSec, range.outSec) : readSec;
  const beat = readSec > 0 && !hearing.revoiced ? LINE_BEAT : 0;
  const neededSec = runsOn ? 0 : delaySec + (readEnd - readIn) + beat;
  const lengthSec = Math.max(shownSec + holdSec, neededSec);

  const placed: PlacedShot = { shot, n, startSec, lengthSec, hearing };
  if (file && range) {
    placed.clip = { ...file, range, ...(fast && { fast }), holdSec: lengthSec - shownSec };
    if (hearing.inClip) placed.line = clipLine(placed.clip, startSec);
    else if (hearing.clipSound) placed.ownSound = clipSound(placed.clip, startSec, shot);
  }
  if (lengthSec === 0) return placed;

  const text = lineText(shot);
  const atSec = startSec + delaySec;
  if (hearing.read && readEnd - readIn > 0) {
    const endSec = atSec + readEnd - readIn;
    const durationSec = readEnd - readIn;
    placed.line = { path: hearing.read, atSec, inSec: readIn, durationSec, endSec };
    placed.caption = { startSec: atSec, endSec, text };
  } else if (text) {
    const captionSec = delaySec < lengthSec ? atSec : startSec;
    placed.caption = { startSec: captionSec, endSec: startSec + lengthSec, text };
  }
  return placed;
}

function clipLine({ path, range }: PlacedClip, atSec: number): PlacedLine {
  const durationSec = range.outSec - range.inSec;
  return { path, atSec, inSec: range.inSec, durationSec, endSec: atSec + durationSec };
}

function clipSound({ path, sec, range, fast }: PlacedClip, startSec: number, shot: Shot): OwnSound {
  const leadSec = Math.min(CLIP_OVERLAP, range.inSec, startSec);
  const tailSec = Math.min(CLIP_OVERLAP, Math.max(0, sec - range.outSec));
  return {
    path,
    atSec: startSec - leadSec,
    inSec: range.inSec - leadSec,
    durationSec: range.outSec - range.inSec + leadSec + tailSec,
    leadSec,
    tailSec,
    share: ownSoundOf(shot),
    ...(fast && { fast }),
  };
}

/** Where the shot's sounds end that are heard. */
function soundEnds({ line, ownSound }: PlacedShot): number[] {
  const ends = line ? [line.atSec + line.durationSec] : [];
  if (ownSound && ownSound.share > 0) {
    ends.push(ownSound.atSec + spedUp(ownSound.durationSec, ownSound.fast));
  }
  return ends;
}

/** Sounds that outlast the pictures keep the last one on screen. */
function holdLastPicture(shots: readonly PlacedShot[], sec: number): void {
  const last = shots.findLast(({ lengthSec }) => lengthSec > 0);
  if (!last) return;
  last.lengthSec += sec;
  if (last.clip) last.clip.holdSec += sec;
}
