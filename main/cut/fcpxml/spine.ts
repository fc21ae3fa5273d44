/*
 * Turns the pictures of a render spec into timeline elements that lie back to back on whole
 * frames. Each one holds its markup along with its place in seconds, by which addSounds finds the
 * picture that a sound starts in. The sounds are then pushed into the same content array, so the
 * spine has to be complete before they are added.
 */
import { spedUp } from "../../../shared/cut/timing.ts";
import {
  type ClipPart,
  frameSpans,
  type PicturePart,
  type RenderSpec,
  shownSec,
} from "../../../shared/renderSpec.ts";
import type { Assets } from "./assets.ts";
import { type Attributes, empty } from "./markup.ts";
import { type MapPoint, time, timeMap } from "./times.ts";

/** One picture of the timeline, with what lies inside it. */
export interface SpineElement {
  startSec: number;
  /**
   * Exclusive: a sound at this very second goes to the next element, if there is one.
   */
  endSec: number;
  /** Where its own time starts: the in point of a clip. */
  sourceSec: number;
  tag: string;
  attributes: Attributes;
  /** Markup, one element a line. */
  content: string[];
}

/** The pictures back to back, each from the first frame edge at or after its exact start. */
export function spineOf({ picture, fps }: RenderSpec, assets: Assets): SpineElement[] {
  // Dropped before the spans are made, so that n means the same part in both lists.
  const parts = picture.filter((part) => shownSec(part) > 0);
  const spans = frameSpans(parts.map(shownSec), fps);
  return spans.flatMap(({ from, to }, n) => {
    const part = parts[n];
    return part ? spineElement(part, from / fps, (to - from) / fps, fps, assets) : [];
  });
}

function spineElement(
  part: PicturePart,
  startSec: number,
  lengthSec: number,
  fps: number,
  assets: Assets,
): SpineElement {
  const sourceSec = part.kind === "clip" ? part.inSec : 0;
  const place = {
    offset: time(startSec, fps),
    start: time(sourceSec, fps),
    duration: time(lengthSec, fps),
  };
  const at = { startSec, endSec: startSec + lengthSec, sourceSec };
  switch (part.kind) {
    case "clip": {
      const ref = assets.picture(part.path, part.inSec + part.durationSec);
      return {
        ...at,
        tag: "asset-clip",
        attributes: { ref, ...place, srcEnable: "video" },
        content: [
          ...(part.holdSec > 0 || part.fast ? [timeMap(clipTimes(part, lengthSec, fps), fps)] : []),
          empty("adjust-volume", { amount: "-96dB" }),
        ],
      };
    }
    case "still": {
      const ref = assets.picture(part.path, 0);
      return { ...at, tag: "video", attributes: { ref, ...place }, content: [] };
    }
    case "gap":
      return { ...at, tag: "gap", attributes: { name: part.label, ...place }, content: [] };
    case "card":
      return { ...at, tag: "gap", attributes: { name: part.title, ...place }, content: [] };
  }
}

/** A stretch of the clip plays faster, and its last frame stays. */
function clipTimes(part: ClipPart, lengthSec: number, fps: number): MapPoint[] {
  const { inSec, durationSec, holdSec, fast } = part;
  const outSec = inSec + durationSec;
  // A clip shorter than a frame has its in point as its last frame.
  const lastFrame = Math.max(inSec, outSec - 1 / fps);
  const fastToEnd = fast && fast.toSec >= outSec - 1e-9;
  // A stretch that runs to the end shortens the last frame too: at 25 fps and rate 2 it lasts 0.02
  // s, not 0.04 s.
  const lastFrameLasts = (outSec - lastFrame) / (fastToEnd ? fast.rate : 1);
  const points: MapPoint[] = [[inSec, inSec]];
  if (fast) points.push([fast.fromSec, fast.fromSec]);
  // When the stretch reaches the end, this point would come later than the last-frame point below,
  // which timeMap would then drop as not rising.
  if (fast && !fastToEnd) {
    points.push([fast.fromSec + (fast.toSec - fast.fromSec) / fast.rate, fast.toSec]);
  }
  points.push([inSec + spedUp(durationSec, fast) - lastFrameLasts, lastFrame]);
  // A 4 s clip from second 2, shown for 5 s at 25 fps, stays on source second 5.96 until its own
  // time reaches 7.
  if (holdSec > 0) points.push([inSec + lengthSec, lastFrame]);
  return points;
}
