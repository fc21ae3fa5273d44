import { codeOf, isDiskFull, reasonOf } from "../store/recordFiles.ts";
import { tm } from "../strings/lookup.ts";

/** Why a press that costs money sent nothing: what has to be on the disk before could not be written. */
export function unsentWords(error: unknown, otherwise: (reason: string) => string): string {
  if (isDiskFull(error)) return tm("errors.diskFull");
  const code = codeOf(error);
  // Of a failure of its own the system says no more, in any language.
  return otherwise(typeof code === "string" ? code : reasonOf(error));
}
