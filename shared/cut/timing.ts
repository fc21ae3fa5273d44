import type { Shot } from "../records.ts";
import { saidInSync } from "../shots/freshness.ts";

/** Where a shot comes in and out of its clip, on the cut's grid of 24 frames a second. */

export const FPS = 24;
/** The most that a default trim cuts from a clip's head: models take a moment to start moving. */
const HEAD_SEC = 9 / FPS;
/** The speeds besides 1. */
export const SPEEDS = [1.5, 2, 3] as const;

/** What a sum of frames may be off by. */
const SLACK = 1e-9;

export const onFrame = (sec: number): number => Math.round(sec * FPS) / FPS;
const upFrame = (sec: number): number => Math.ceil(sec * FPS - SLACK) / FPS;

/** A number of seconds that a record gives; anything else counts as not given. */
export const given = (value: number | undefined): number | undefined =>
  typeof value === "number" && Number.isFinite(value) ? Math.max(0, value) : undefined;

const held = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most));

/** A stretch of a clip, in clip seconds, that plays `rate` times faster. */
export interface FastStretch {
  fromSec: number;
  toSec: number;
  rate: number;
}

export interface ClipRange {
  inSec: number;
  outSec: number;
  defaultIn: number;
  defaultOut: number;
}

export function clipRange(
  shot: Shot,
  clipSec: number,
  options: {
    /** The crew's cut trims clips to the plan. */
    toPlan: boolean;
    /** What the shot's line needs. */
    lineSec?: number;
    /** The line's read is aligned with the clip. */
    driven: boolean;
  },
): ClipRange {
  const planned = given(shot.durationSec) ?? 0;
  const needed = Math.max(planned, options.lineSec ?? 0);
  const isSpoken = saidInSync(shot) || options.driven;
  const trims = options.toPlan && !isSpoken && planned > 0 && clipSec > needed;
  const defaultIn = trims ? onFrame(Math.min(HEAD_SEC, (clipSec - needed) / 2)) : 0;
  const defaultOut = trims ? Math.min(clipSec, upFrame(defaultIn + needed)) : clipSec;

  const lastFrame = Math.max(0, clipSec - 1 / FPS);
  const inSec = Math.min(given(shot.edit?.inSec) ?? defaultIn, lastFrame);
  const edited = given(shot.edit?.outSec);
  const untouched = defaultOut > inSec ? defaultOut : clipSec;
  const outSec = edited === undefined ? untouched : held(edited, inSec, clipSec);
  return { inSec, outSec, defaultIn, defaultOut };
}

type Range = Pick<ClipRange, "inSec" | "outSec">;

/** The stretch of the clip that plays faster. A clip that moves to its line never does. */
export function fastStretch(
  shot: Shot,
  { inSec, outSec }: Range,
  options: { sync?: boolean } = {},
): FastStretch | undefined {
  const speed = shot.edit?.speed;
  if (options.sync || !speed || !SPEEDS.includes(speed.rate)) return undefined;
  const fromSec = held(given(speed.fromSec) ?? inSec, inSec, outSec);
  const toSec = held(given(speed.toSec) ?? outSec, fromSec, outSec);
  return toSec - fromSec >= 1 / FPS - SLACK ? { fromSec, toSec, rate: speed.rate } : undefined;
}

/** How long source seconds last on screen when a stretch of them plays faster. */
export function spedUp(sec: number, fast: FastStretch | undefined): number {
  if (!fast) return sec;
  const stretch = fast.toSec - fast.fromSec;
  return sec - stretch + stretch / fast.rate;
}

export const playedSec = ({ inSec, outSec }: Range, fast?: FastStretch): number =>
  spedUp(Math.max(0, outSec - inSec), fast);
