import type { Take } from "../records.ts";

/** The pictures that the creator brings: takes at no cost. */

export const isOwnPicture = (take: Take): boolean => take.origin === "own";
