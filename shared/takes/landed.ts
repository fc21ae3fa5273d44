import type { Take } from "../records.ts";

/** The takes that a shot names, among those of its folder. */

export const takeOf = (takes: readonly Take[], id: string | undefined): Take | undefined =>
  id ? takes.find((take) => take.id === id) : undefined;

export function landedTake(takes: readonly Take[], id: string | undefined): Take | undefined {
  const take = takeOf(takes, id);
  return take?.status === "succeeded" ? take : undefined;
}

export const landedPath = (takes: readonly Take[], id: string | undefined): string | undefined =>
  landedTake(takes, id)?.output?.path;
