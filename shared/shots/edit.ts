import type { ShotEdit } from "../records.ts";

/** A shot that was set back by hand reads as one that nobody touched. */
export const edited = (edit: ShotEdit | undefined): ShotEdit | undefined =>
  edit && Object.values(edit).some((value) => value !== undefined) ? edit : undefined;
