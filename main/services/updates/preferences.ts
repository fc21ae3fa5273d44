import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { UpdateRing } from "../../../shared/updates.ts";
import { isRecord } from "../../../shared/values.ts";
import { PRIVATE, readRecord, recordText, writeWhole } from "../../store/recordFiles.ts";

/** What the creator decided about updates, in the profile. */

const PREFS_FILE = "updates.json";
/** Written by hand, by creators who try versions before their release. */
const RING_MARKER = "update-channel";

/** Whether new versions are looked for unasked. Nobody who switched that off has it back by a damaged file. */
export function readAuto(profile: string): boolean {
  const reading = readRecord(join(profile, PREFS_FILE));
  if (!reading) return true;
  return "value" in reading && isRecord(reading.value) && reading.value.auto === true;
}

export const writeAuto = (profile: string, auto: boolean): void =>
  writeWhole(join(profile, PREFS_FILE), recordText({ auto }), PRIVATE);

export function readRing(profile: string): UpdateRing {
  try {
    const marker = readFileSync(join(profile, RING_MARKER), "utf8");
    return marker.trim().toLowerCase() === "beta" ? "beta" : "latest";
  } catch {
    return "latest";
  }
}
