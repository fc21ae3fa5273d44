import type { Rate } from "../../../shared/videoTiming.ts";

/** Which frame of a film is seen when, and its timecode. */

/** A time a hair before a frame's start still counts as that frame: seconds don't hold every start exactly. */
export const FRAME_EPSILON = 0.001;

export const frameRate = ({ num, den }: Rate): number => num / den;

/** By which a timecode counts. */
export const wholeFps = (rate: Rate): number => Math.max(1, Math.round(frameRate(rate)));

/** At 29.97 frames a second timecodes leave out some numbers, and so keep up with the clock. */
export const isDropFrame = (rate: Rate): boolean => rate.den === 1001 && wholeFps(rate) % 30 === 0;

export const frameAt = (sec: number, rate: Rate): number =>
  Math.floor((Math.max(0, sec) + FRAME_EPSILON) * frameRate(rate));

export const timeOfFrame = (frame: number, { num, den }: Rate): number =>
  (Math.max(0, frame) * den) / num;

export const lastFrameIndex = (lengthSec: number, rate: Rate): number =>
  Number.isFinite(lengthSec) && lengthSec > 0
    ? Math.max(0, Math.ceil(lengthSec * frameRate(rate) - FRAME_EPSILON) - 1)
    : 0;

/** The first frames of each minute have no number, but for every tenth minute. */
function withDropped(frame: number, fps: number): number {
  const dropped = Math.round(fps / 15);
  const minute = 60 * fps - dropped;
  const tenMinutes = 10 * minute + dropped;
  const rest = frame % tenMinutes;
  const minutes = rest > dropped ? Math.floor((rest - dropped) / minute) : 0;
  return frame + dropped * (9 * Math.floor(frame / tenMinutes) + minutes);
}

/** Hours, minutes, seconds and frames, the last after a ";" where numbers are left out. */
export function frameTimecode(frame: number, rate: Rate): string {
  const fps = wholeFps(rate);
  const isDrop = isDropFrame(rate);
  const whole = Math.max(0, Math.floor(frame));
  const count = isDrop ? withDropped(whole, fps) : whole;
  const sec = Math.floor(count / fps);
  const [hh, mm, ss, ff] = [
    Math.floor(sec / 3600),
    Math.floor(sec / 60) % 60,
    sec % 60,
    count % fps,
  ].map((part) => String(part).padStart(2, "0"));
  return `${hh}:${mm}:${ss}${isDrop ? ";" : ":"}${ff}`;
}

export const timecodeAt = (sec: number, rate: Rate): string =>
  frameTimecode(frameAt(sec, rate), rate);
