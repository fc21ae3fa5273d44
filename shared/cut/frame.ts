import type { Show } from "../records.ts";
import { FORMATS } from "../show/formats.ts";

/** The size of the movies that a show renders, in pixels. */
export function frameSize(show: Pick<Show, "format" | "resolution">): {
  width: number;
  height: number;
} {
  const [short, long] = show.resolution === "1080p" ? [1080, 1920] : [720, 1280];
  const upright = FORMATS[show.format].ratio === "9:16";
  return upright ? { width: short, height: long } : { width: long, height: short };
}
