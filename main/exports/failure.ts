import { codeOf, isDiskFull, isMissing, reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";

/** Tells the creator why an export could not be written, and what of it lies where, if anything does. */
export function exportFailure(error: unknown, folder?: string): Error {
  const why = whyOf(error);
  return new Error(
    folder === undefined ? tm("show.exportNone", { why }) : tm("show.exportPart", { folder, why }),
  );
}

/** A file that is missing is the show's where that was moved meanwhile. What else a disk says is told as it is. */
export const reasonIn = (store: ProjectStore, error: unknown): unknown =>
  (codeOf(error) === undefined || isMissing(error)) && !store.isInPlace()
    ? new Error(tm("show.exportMoved"))
    : error;

function whyOf(error: unknown): string {
  if (isDiskFull(error)) return tm("show.exportFull");
  const code = codeOf(error);
  return typeof code === "string" ? tm("show.exportUnwritten", { code }) : reasonOf(error);
}
