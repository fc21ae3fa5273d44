import { PRIVATE, writeWhole } from "../store/recordFiles.ts";

/** Writes a private file of the profile. Answers whether it holds the value now. */
export function writeJson(file: string, value: unknown, indent = 2): boolean {
  try {
    writeWhole(file, JSON.stringify(value, null, indent), PRIVATE);
    return true;
  } catch {
    return false;
  }
}
