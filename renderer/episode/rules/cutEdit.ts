import type { PlacedClip } from "../../../shared/cut/layout.ts";
import { type FastStretch, FPS, fastStretch, onFrame, SPEEDS } from "../../../shared/cut/timing.ts";
import type { Shot, ShotEdit, ShotSpeed } from "../../../shared/records.ts";
import { type Patch, patched } from "../../../shared/values.ts";

/**
 * What the cut's controls make of a shot's edit record. It holds only what differs from the default: a shot
 * whose controls are all back where they were follows the rules again, also once these give other values.
 */

const FRAME = 1 / FPS;
/** In which a clip's own sound is set. */
const LEVEL_STEPS = 20;

type CutClip = Pick<PlacedClip, "sec" | "range">;
/** A clip of which a stretch plays faster. */
type FastClip = CutClip & { fast: FastStretch };

/** What `editShowShot` takes. */
interface EditPatch {
  edit: ShotEdit;
}

export const stepFrames = (sec: number, frames: number): number => onFrame(sec + frames * FRAME);

export function shotEditPatch(shot: Shot, changes: Patch<ShotEdit>): EditPatch {
  const edit = { ...shot.edit, ...changes };
  const { inSec, outSec, holdFrames = 0, lineDelaySec = 0, ownSound = 1, speed } = edit;
  const stored = {
    inSec,
    outSec,
    holdFrames: holdFrames > 0 ? holdFrames : undefined,
    lineUnderNext: edit.lineUnderNext || undefined,
    lineDelaySec: lineDelaySec > 0 ? lineDelaySec : undefined,
    flip: edit.flip || undefined,
    ownSound: ownSound < 1 ? ownSound : undefined,
    speed: speed && SPEEDS.includes(speed.rate) ? storedSpeed(speed) : undefined,
  } satisfies Record<keyof ShotEdit, unknown>;
  return { edit: patched<ShotEdit>({}, stored) };
}

const storedSpeed = ({ rate, fromSec, toSec }: ShotSpeed): ShotSpeed => ({
  rate,
  ...(fromSec !== undefined && { fromSec }),
  ...(toSec !== undefined && { toSec }),
});

const unless = (isDefault: boolean, value: number): number | undefined =>
  isDefault ? undefined : value;

/* The clip */

export function setTrimIn(shot: Shot, sec: number, { range }: CutClip): EditPatch {
  const last = Math.max(0, onFrame(range.outSec - FRAME));
  const inSec = Math.min(Math.max(0, onFrame(sec)), last);
  return shotEditPatch(shot, { inSec: unless(inSec === range.defaultIn, inSec) });
}

/** A clip may end between two frames, and then so does the last out point. */
export function setTrimOut(shot: Shot, sec: number, { range, sec: clipSec }: CutClip): EditPatch {
  const first = onFrame(range.inSec + FRAME);
  const outSec = Math.min(Math.max(first, onFrame(sec)), clipSec);
  return shotEditPatch(shot, { outSec: unless(outSec === range.defaultOut, outSec) });
}

/** The stretch stays for as long as the clip still plays some of it. */
export function setSpeed(shot: Shot, rate: 1 | ShotSpeed["rate"], { range }: CutClip): EditPatch {
  if (rate === 1) return shotEditPatch(shot, { speed: undefined });
  const speed = { ...shot.edit?.speed, rate };
  const isPlayed = fastStretch({ ...shot, edit: { speed } }, range) !== undefined;
  return shotEditPatch(shot, { speed: isPlayed ? speed : { rate } });
}

export function setFastFrom(shot: Shot, sec: number, { range, fast }: FastClip): EditPatch {
  const last = Math.max(range.inSec, onFrame(fast.toSec - FRAME));
  const fromSec = Math.min(Math.max(range.inSec, onFrame(sec)), last);
  return stretched(shot, { fromSec: unless(fromSec === range.inSec, fromSec) });
}

export function setFastTo(shot: Shot, sec: number, { range, fast }: FastClip): EditPatch {
  const first = Math.min(range.outSec, onFrame(fast.fromSec + FRAME));
  const toSec = Math.max(first, Math.min(onFrame(sec), range.outSec));
  return stretched(shot, { toSec: unless(toSec === range.outSec, toSec) });
}

/** Where the shot has lost its speed meanwhile, there is no stretch to set. */
function stretched(shot: Shot, bounds: Patch<ShotSpeed>): EditPatch {
  const speed = shot.edit?.speed;
  return shotEditPatch(shot, speed ? { speed: patched(speed, bounds) } : {});
}

/** How loud the clip itself is, from 0 to 1. */
export const setOwnSound = (shot: Shot, level: number): EditPatch =>
  shotEditPatch(shot, {
    ownSound: Math.max(0, Math.min(Math.round(level * LEVEL_STEPS) / LEVEL_STEPS, 1)),
  });

export const setHoldFrames = (shot: Shot, frames: number): EditPatch =>
  shotEditPatch(shot, { holdFrames: Math.round(frames) });

/* The line */

export const setLineUnderNext = (shot: Shot, lineUnderNext: boolean): EditPatch =>
  shotEditPatch(shot, { lineUnderNext });

export const setLineDelay = (shot: Shot, sec: number): EditPatch =>
  shotEditPatch(shot, { lineDelaySec: onFrame(sec) });
