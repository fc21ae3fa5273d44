import type { Show } from "../records.ts";

/** How many episodes there are to be. */
export const seasonLength = ({ seasonSize = 0, plan }: Pick<Show, "seasonSize" | "plan">): number =>
  Math.max(seasonSize, plan.length);
