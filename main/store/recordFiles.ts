import { randomBytes } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

/** How a record is written to disk and read from it. */

export const recordText = (value: unknown): string => `${JSON.stringify(value, null, 2)}\n`;

/** Writes beside the record and moves the text over it: a reader sees the earlier record or the new one. */
export function writeJsonRecord(file: string, value: unknown): void {
  const beside = `${file}.${process.pid}.tmp`;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(beside, recordText(value));
  renameSync(beside, file);
}

export type RecordReading = { value: unknown } | { reason: string };

/** Nothing when there is no such file; the reason when there is one that does not read. */
export function readRecord(file: string): RecordReading | undefined {
  try {
    return { value: JSON.parse(readFileSync(file, "utf8")) };
  } catch (error) {
    return existsSync(file) ? { reason: reasonOf(error) } : undefined;
  }
}

const reasonOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error);

/** For reads where a file that does not read may be taken as none. */
export function readJson(file: string): unknown {
  const reading = readRecord(file);
  return reading && "value" in reading ? reading.value : null;
}

/** A record that is in the folder and cannot be read. It is never taken as absent, and never written over. */
export class UnreadableRecord extends Error {
  override readonly name = "UnreadableRecord";
  readonly file: string;

  constructor(file: string, reason: string) {
    super(`${file} could not be read (${reason}); Mivo leaves it as it is.`);
    this.file = file;
  }
}

export const now = (): string => new Date().toISOString();

export const newId = (prefix: string): string =>
  `${prefix}_${Date.now().toString(36)}${randomBytes(3).toString("hex")}`;
