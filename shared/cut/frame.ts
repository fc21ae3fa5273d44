import type { Show } from "../records.ts";
import { isUpright } from "../show/formats.ts";

/** The size of the movies that a show renders, in pixels. */
export function frameSize(show: Pick<Show, "format" | "resolution">): {
  width: number;
  height: number;
} {
  const [short, long] = show.resolution === "1080p" ? [1080, 1920] : [720, 1280];
  return isUpright(show.format) ? { width: short, height: long } : { width: long, height: short };
}
