import { type Attributes, element, empty } from "./markup.ts";

/** Times of the editor timeline, which are exact fractions of a second. */

function fraction(sec: number, perSecond: number): string {
  const count = Math.max(0, Math.round(sec * perSecond));
  return count === 0 ? "0s" : `${count}/${perSecond}s`;
}

/** To the frame. */
export const time = (sec: number, fps: number): string => fraction(sec, fps);

/** A second of an element's own time, and the second of its file that plays then. */
export type MapPoint = readonly [sec: number, sourceSec: number];

/** Written finer than frames, so that a stretch keeps its speed. */
export function timeMap(
  points: readonly MapPoint[],
  fps: number,
  attributes: Attributes = {},
): string {
  const perSecond = fps * 100;
  const rises = ([sec]: MapPoint, n: number) => {
    const before = points[n - 1];
    return !before || Math.round(sec * perSecond) > Math.round(before[0] * perSecond);
  };
  const knots = points.filter(rises).map(([sec, sourceSec]) =>
    empty("timept", {
      time: fraction(sec, perSecond),
      value: fraction(sourceSec, perSecond),
      interp: "linear",
    }),
  );
  return element("timeMap", attributes, knots.join(""));
}
