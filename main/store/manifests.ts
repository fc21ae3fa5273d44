import { createHash } from "node:crypto";
import { rmSync, statSync } from "node:fs";
import { dirname, join } from "node:path";
import { byCodeUnits } from "../../shared/fingerprint.ts";
import type { RecordProblem } from "../../shared/folder.ts";
import { isRecord } from "../../shared/values.ts";
import { NO_SESSION } from "./lockFile.ts";
import { isMivoDirLinked, isRecordPath, PENDING_DIR, recordNamesIn } from "./paths.ts";
import { parseRecord, readPlain } from "./plainFiles.ts";
import {
  codeOf,
  removeBeside,
  removeFile,
  syncFolder,
  takePlace,
  writeBeside,
} from "./recordFiles.ts";
import { withinFolder } from "./within.ts";

/**
 * A change of several records leaves a manifest in the folder while it is being written, with everything that is
 * needed to finish it. The next desk that opens the folder to write it finishes what it safely can.
 */

export interface ManifestWrite {
  file: string;
  /** The digest of the bytes before the change; null when there was no such file. */
  before: string | null;
  /** The whole text to write; null removes the file. */
  after: string | null;
}

export interface ChangeManifest {
  mivo: 1;
  id: string;
  session: string;
  intent: string;
  at: string;
  writes: ManifestWrite[];
}

/** Why this desk may not finish a change. */
type Judgement =
  | { state: "own" | "foreign"; reason: string }
  | { state: "changed"; reason: string; about: string };

export interface PendingChange {
  name: string;
  manifest: ChangeManifest | null;
  refused: Judgement | null;
}

export const digest = (content: string | Uint8Array): string =>
  createHash("sha256").update(content).digest("hex");

/** The file's bytes, or null when there is none. */
export function bytesOf(file: string): Buffer | null {
  try {
    return readPlain(file, (content) => Buffer.from(content));
  } catch (error) {
    if (codeOf(error) === "ENOENT") return null;
    throw error;
  }
}

export const digestAt = (file: string): string | null => {
  const bytes = bytesOf(file);
  return bytes && digest(bytes);
};

/** What is read of a folder's unfinished changes. No desk leaves so much: a stranger's would hold it up for minutes. */
const MOST_BYTES = 32 * 1024 * 1024;
/** Opening a file, or putting it on the disk, takes as long as reading so much. */
const BYTES_PER_FILE = 32 * 1024;

type Read = typeof bytesOf;

function limitedRead(): Read {
  let left = MOST_BYTES;
  return (file) => {
    const bytes = BYTES_PER_FILE + (statSync(file, { throwIfNoEntry: false })?.size ?? 0);
    if (bytes > left) throw new Error("it is too large for an unfinished change");
    left -= bytes;
    return bytesOf(file);
  };
}

const textOrObject = (value: unknown): boolean =>
  typeof value === "string" || typeof value === "object";

function shape(value: unknown): value is ChangeManifest {
  return (
    isRecord(value) &&
    value.mivo === 1 &&
    [value.id, value.session, value.intent, value.at].every((text) => typeof text === "string") &&
    Array.isArray(value.writes) &&
    value.writes.length > 0 &&
    value.writes.every(
      (write: unknown) =>
        isRecord(write) &&
        typeof write.file === "string" &&
        textOrObject(write.before) &&
        textOrObject(write.after),
    )
  );
}

const textOrNull = (value: unknown): boolean => value === null || typeof value === "string";

function judgeWrite(root: string, write: ManifestWrite, read: Read): Judgement | null {
  const { file, before, after } = write;
  if (
    !isRecordPath(file) ||
    !withinFolder(root, file) ||
    !textOrNull(before) ||
    !textOrNull(after)
  ) {
    return { state: "foreign", reason: `it names ${file}, which is not a record of this folder` };
  }
  const changed: Judgement = { state: "changed", reason: `${file} changed since`, about: file };
  try {
    const bytes = read(join(root, file));
    const present = bytes && digest(bytes);
    return present === before || present === (after && digest(after)) ? null : changed;
  } catch {
    return changed;
  }
}

/** Null when this desk may finish the change. */
function refusal(
  root: string,
  manifest: ChangeManifest,
  read: Read,
  session?: string,
): Judgement | null {
  if (session !== undefined && session !== NO_SESSION && manifest.session === session) {
    return { state: "own", reason: "it is this desk’s own change" };
  }
  for (const write of manifest.writes) {
    const judgement = judgeWrite(root, write, read);
    if (judgement) return judgement;
  }
  return null;
}

/** The unfinished changes of the folder, oldest first. */
export function pendingOf(root: string, session?: string): PendingChange[] {
  const names = recordNamesIn(root, PENDING_DIR);
  // Another show's changes are not this one's to finish.
  if (names.length === 0 || isMivoDirLinked(root)) return [];
  const read = limitedRead();
  return names
    .sort(byCodeUnits)
    .map((name): PendingChange => {
      const foreign = (reason: string): PendingChange => ({
        name,
        manifest: null,
        refused: { state: "foreign", reason },
      });
      try {
        const value = parseRecord(String(read(join(root, PENDING_DIR, name))));
        return shape(value)
          ? { name, manifest: value, refused: refusal(root, value, read, session) }
          : foreign("it is not a change Mivo left");
      } catch {
        return foreign("it is not a change Mivo left (it does not read)");
      }
    })
    .sort((a, b) => byCodeUnits(a.manifest?.at ?? "", b.manifest?.at ?? ""));
}

function problemOf(name: string, refused: Judgement | null): RecordProblem {
  const problem = { file: `${PENDING_DIR}/${name}`, kind: "pending" } as const;
  if (refused === null) {
    const reason =
      "not finished yet: the desk that writes to this folder finishes it when it opens it";
    return { ...problem, reason, pending: "waiting" };
  }
  const { reason } = refused;
  if (refused.state === "own") return { ...problem, reason, pending: "waiting" };
  return refused.state === "changed"
    ? { ...problem, reason, pending: "changed", about: refused.about }
    : { ...problem, reason, pending: "foreign" };
}

export const pendingProblems = (root: string): RecordProblem[] =>
  pendingOf(root).map(({ name, refused }) => problemOf(name, refused));

/** The manifests of earlier changes that could not be removed: the next desk would make those again, over their Undo. */
const unremoved = new Set<string>();

export function removeFinished(): void {
  for (const file of unremoved) removeManifest(file);
}

/** The change stands, or is taken back, by then: that its manifest cannot be removed does not alter that. */
export function removeManifest(file: string): void {
  try {
    rmSync(file, { force: true });
    unremoved.delete(file);
  } catch {
    unremoved.add(file);
  }
}

/**
 * Carries out the writes of a change, for as long as `goesOn` says so. They are on the disk when it returns. All find
 * their room before the first takes its place: a disk that fills up meanwhile leaves the records as they were.
 */
export function carryOut<Write extends Pick<ManifestWrite, "file" | "after">>(
  root: string,
  writes: readonly Write[],
  wrote: (write: Write) => void,
  goesOn: () => boolean = () => true,
): void {
  const records = writes.map((write) => ({ write, path: join(root, write.file) }));
  try {
    for (const { write, path } of records) {
      if (write.after !== null) writeBeside(path, write.after);
    }
    for (const { write, path } of records) {
      if (!goesOn()) return;
      // A file that is already gone is removed all the same.
      if (write.after === null) removeFile(path);
      else takePlace(path);
      wrote(write);
    }
  } finally {
    for (const { path } of records) removeBeside(path);
  }
  for (const folder of new Set(records.map(({ path }) => dirname(path)))) syncFolder(folder);
}

export interface Completion {
  completed: string[];
  problems: RecordProblem[];
}

/** Finishes the changes that an earlier desk left, and names those that it may not finish. */
export function completePending(
  root: string,
  { session, onWrite }: { session: string; onWrite?: (file: string) => void },
): Completion {
  const completion: Completion = { completed: [], problems: [] };
  const read = limitedRead();
  for (const { name, manifest, refused } of pendingOf(root, session)) {
    // An earlier change of this list may have written a record of a later one: judge it again.
    const judgement = manifest ? refusal(root, manifest, read, session) : refused;
    if (manifest === null || judgement !== null) {
      completion.problems.push(problemOf(name, judgement));
      continue;
    }
    carryOut(root, manifest.writes, ({ file }) => onWrite?.(file));
    removeManifest(join(root, PENDING_DIR, name));
    completion.completed.push(manifest.id);
  }
  return completion;
}

/** What the unfinished changes that this desk may finish would write to the path; null is a removal. */
export const pendingWritesTo = (root: string, file: string): (string | null)[] =>
  pendingOf(root)
    .filter(({ refused }) => refused === null)
    .flatMap(({ manifest }) => manifest?.writes ?? [])
    .filter((write) => write.file === file)
    .map(({ after }) => after);

/** Whether an unfinished change may still write the path. One that does not read may write anything. */
export const pendingMayWrite = (root: string, file: string): boolean =>
  pendingOf(root).some(
    ({ manifest }) => manifest === null || manifest.writes.some((write) => write.file === file),
  );
