import { codeOf, reasonOf } from "../store/recordFiles.ts";
import { tm } from "../strings/lookup.ts";

/** Tells the creator why an export could not be written, and what of it lies where, if anything does. */
export function exportFailure(error: unknown, folder?: string): Error {
  const why = whyOf(error);
  return new Error(
    folder === undefined ? tm("show.exportNone", { why }) : tm("show.exportPart", { folder, why }),
  );
}

/** The second is what a shared disk says to who has used up their part of it. */
const FULL = ["ENOSPC", "EDQUOT"];

function whyOf(error: unknown): string {
  const code = codeOf(error);
  if (typeof code !== "string") return reasonOf(error);
  return FULL.includes(code) ? tm("show.exportFull") : tm("show.exportUnwritten", { code });
}
