import { randomBytes } from "node:crypto";
import {
  closeSync,
  constants,
  existsSync,
  fsyncSync,
  lstatSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { copyFile, open, readdir, rm, stat } from "node:fs/promises";
import { constants as system } from "node:os";
import { dirname, join } from "node:path";
import { isRecord } from "../../shared/values.ts";
import { parseRecord, readText } from "./plainFiles.ts";
import { wrote } from "./writes.ts";

/** How a record is written to disk and read from it. */

export const recordText = (value: unknown): string => `${JSON.stringify(value, null, 2)}\n`;

export const besideOf = (file: string): string => `${file}.${process.pid}.tmp`;

/** For what lies in the creator's profile: no other user of the Mac reads it. */
export const PRIVATE = { folder: 0o700, file: 0o600 };

export function removeFile(file: string): void {
  rmSync(file, { force: true });
  wrote(file);
}

export function renameFile(from: string, to: string): void {
  renameSync(from, to);
  wrote(from);
  wrote(to);
}

const { O_APPEND, O_CREAT, O_NOFOLLOW, O_NONBLOCK, O_RDWR, O_TRUNC, O_WRONLY } = constants;

/**
 * A show may come from anybody: a link in the place of its file would have another one written, and a pipe would hold up
 * the desk for good.
 */
export const NO_LINK = {
  anew: O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_NONBLOCK,
  atItsEnd: O_RDWR | O_CREAT | O_APPEND | O_NOFOLLOW | O_NONBLOCK,
};

/** A plain file that has the name goes first: by another name it may be a file of another show, and would be emptied. */
export function openAnew(file: string, mode?: number): number {
  if (lstatSync(file, { throwIfNoEntry: false })?.isFile()) rmSync(file);
  return openSync(file, NO_LINK.anew, mode);
}

/** Puts on the disk, beside the file, what is to take its place. */
export function writeBeside(
  file: string,
  content: string | Uint8Array,
  access?: typeof PRIVATE,
): void {
  mkdirSync(dirname(file), { recursive: true, mode: access?.folder });
  const handle = openAnew(besideOf(file), access?.file);
  try {
    writeFileSync(handle, content);
    fsyncSync(handle);
  } finally {
    closeSync(handle);
  }
}

export function takePlace(file: string): void {
  renameSync(besideOf(file), file);
  wrote(file);
}

export const removeBeside = (file: string): void =>
  rmSync(besideOf(file), { force: true, recursive: true });

/**
 * Writes beside the file and moves the content over it: a reader sees the earlier content or the new one, and so does
 * the next start after a power cut.
 */
export function replaceFile(
  file: string,
  content: string | Uint8Array,
  access?: typeof PRIVATE,
): void {
  try {
    writeBeside(file, content, access);
    takePlace(file);
  } catch (error) {
    removeBeside(file);
    throw error;
  }
}

/** Beside a record or an output, by the names that the desk gives them. Whatever else lies there is the creator’s. */
const BESIDE = /^(?:mivo|plumbrook|bible|likeness|[a-z]+_[a-z0-9]+)\.[a-z]+\d?\.\d+\.tmp$/i;
/** No desk takes so long over one file. */
const ABANDONED_MS = 60 * 60_000;

/** Removes what desks that were killed had written beside the folder's files, while nobody waits. */
export async function removeAbandoned(folder: string): Promise<void> {
  for (const name of (await readdir(folder)).filter((one) => BESIDE.test(one))) {
    const file = join(folder, name);
    if (Date.now() - (await stat(file)).mtimeMs > ABANDONED_MS) await rm(file);
  }
}

/** Puts on the disk which files the folder holds. */
export function syncFolder(folder: string): void {
  try {
    const handle = openSync(folder, "r");
    try {
      fsyncSync(handle);
    } finally {
      closeSync(handle);
    }
  } catch {
    // Some file systems know no sync of a folder; the files themselves are on the disk.
  }
}

/** Puts a folder on the disk with everything in it. */
export function syncWhole(folder: string): void {
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" });
  for (const path of [folder, ...files.map((file) => join(folder, file))]) syncFolder(path);
}

/** For many files of a folder that were written one after the other, while nobody waits. */
export async function syncFolderLater(folder: string): Promise<void> {
  try {
    await syncFile(folder);
  } catch {
    // As above.
  }
}

/** Puts a file on the disk that something else wrote, so that no power cut empties it. */
export async function syncFile(file: string): Promise<void> {
  const handle = await open(file);
  await handle.sync().finally(() => handle.close());
}

/** A copy that stays once this is done. Where the file system can share the content, it takes no room. */
export async function copyWhole(from: string, to: string): Promise<void> {
  await copyFile(from, to, constants.COPYFILE_FICLONE);
  await syncFile(to);
  syncFolder(dirname(to));
}

/** Replaces the file so that the new content stays, whatever happens next. */
export function writeWhole(
  file: string,
  content: string | Uint8Array,
  access?: typeof PRIVATE,
): void {
  replaceFile(file, content, access);
  syncFolder(dirname(file));
}

export const writeJsonRecord = (file: string, value: unknown): void =>
  writeWhole(file, recordText(value));

export type RecordReading = { value: unknown } | { reason: string };

/** Nothing when there is no such file; the reason when there is one that does not read. */
export function readRecord(file: string): RecordReading | undefined {
  try {
    return { value: parseRecord(readText(file)) };
  } catch (error) {
    return existsSync(file) ? { reason: reasonOf(error) } : undefined;
  }
}

export const reasonOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error);

/** The system's name for what went wrong with a file: "ENOENT", "EEXIST" and others. */
export const codeOf = (error: unknown): unknown => (isRecord(error) ? error.code : undefined);

/** There is no such file, or what should be its folder is none. */
export const isMissing = (error: unknown): boolean =>
  codeOf(error) === "ENOENT" || codeOf(error) === "ENOTDIR";

/** The second is what a shared disk says to who has used up their part of it: Node.js has no name for that. */
const FULL: readonly unknown[] = [-system.errno.ENOSPC, -system.errno.EDQUOT];

export const isDiskFull = (error: unknown): boolean =>
  isRecord(error) && FULL.includes(error.errno);

/** What a program of the desk's met, as the system tells it of the desk's own writes. */
export const diskFull = (): Error =>
  Object.assign(new Error("ENOSPC: no space left on device"), {
    code: "ENOSPC",
    errno: -system.errno.ENOSPC,
  });

/** The members that a file's text gives a record: none where it is damaged. */
export function membersOf(text: string): Record<string, unknown> {
  try {
    const members: unknown = JSON.parse(text);
    return isRecord(members) ? members : {};
  } catch {
    return {};
  }
}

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

/**
 * The members of a file that is written over with some of them changed: none where there is no such file, or where it is
 * damaged. One that can't be read now may hold them all.
 */
export function membersIn(file: string): Record<string, unknown> {
  let text: string;
  try {
    text = readFileSync(file, "utf8");
  } catch (error) {
    if (isMissing(error)) return {};
    throw new UnreadableRecord(file, reasonOf(error));
  }
  return membersOf(text);
}

export const now = (): string => new Date().toISOString();

let latest = 0;

/** Ids sort as they were made, also within a millisecond: records of one time are listed by their names. */
export function newId(prefix: string): string {
  latest = Math.max(Date.now(), latest + 1);
  return `${prefix}_${latest.toString(36)}${randomBytes(3).toString("hex")}`;
}
