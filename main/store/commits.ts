import { randomBytes } from "node:crypto";
import { existsSync, statSync } from "node:fs";
import { join } from "node:path";
import type { RecordPatch } from "./commands/command.ts";
import {
  bytesOf,
  type ChangeManifest,
  carryOut,
  digest,
  digestAt,
  removeFinished,
  removeManifest,
} from "./manifests.ts";
import { ensureMivoDir, isRecordPath, PENDING_DIR } from "./paths.ts";
import { recordText, removeFile, writeWhole } from "./recordFiles.ts";
import { withinFolder } from "./within.ts";

export interface CommitOptions {
  session: string;
  intent: string;
  at: string;
  /** Called after every file that is written: a test ends the process there. A release build never sets it. */
  afterWrite?: (file: string) => void;
}

export interface CommitTarget {
  /** The path at which the folder keeps a record. */
  target?: (file: string) => string;
  onWrite?: (file: string) => void;
}

interface Write {
  /** The record as the change names it. */
  name: string;
  file: string;
  after: string | null;
}

/**
 * Writes the records of one change, all or none. A change of several records is first written down whole, so that
 * the next desk can finish it. Answers the manifest's id when there was one.
 */
export function commitPatch(
  root: string,
  { changes }: RecordPatch,
  {
    session,
    intent,
    at,
    afterWrite,
    target = (file) => file,
    onWrite,
  }: CommitOptions & CommitTarget,
): string | null {
  const writes = changes.map(({ file: name, next }): Write => {
    const file = target(name);
    if (!isRecordPath(file) || !withinFolder(root, file)) {
      throw new Error(`not a record of the folder: ${name}`);
    }
    return { name, file, after: next && recordText(next) };
  });
  const wrote = ({ name }: Write): void => {
    onWrite?.(name);
    afterWrite?.(name);
  };

  removeFinished();
  if (writes.length < 2) {
    carryOut(root, writes, wrote);
    return null;
  }

  const before = writes.map(({ file }) => bytesOf(join(root, file)));
  const id = `cmt_${Date.parse(at).toString(36)}${randomBytes(3).toString("hex")}`;
  const manifest: ChangeManifest = {
    mivo: 1,
    id,
    session,
    intent,
    at,
    writes: writes.map(({ file, after }, i) => {
      const bytes = before[i] ?? null;
      return { file, before: bytes && digest(bytes), after };
    }),
  };
  ensureMivoDir(root);
  const manifestFile = join(root, PENDING_DIR, `${id}.json`);
  writeWhole(manifestFile, recordText(manifest));
  afterWrite?.(`${PENDING_DIR}/${id}.json`);
  // It goes when another desk takes the folder over while this one sleeps, and finishes the change.
  const isPending = (): boolean => statSync(manifestFile, { throwIfNoEntry: false }) !== undefined;
  try {
    carryOut(root, writes, wrote, isPending);
  } catch (error) {
    // What the other desk left there is no longer this one's to take back.
    if (existsSync(manifestFile) && takeBack(root, writes, before, onWrite)) {
      removeManifest(manifestFile);
    }
    throw error;
  }
  removeManifest(manifestFile);
  return id;
}

/**
 * Puts the earlier contents back after a failed write, and tells whether every file holds its own again. The last
 * goes first: on a full disk each then finds the room that it had.
 */
function takeBack(
  root: string,
  writes: readonly Write[],
  before: readonly (Uint8Array | null)[],
  onWrite?: (file: string) => void,
): boolean {
  const written = writes.map((write, i) => ({ ...write, earlier: before[i] ?? null }));
  const restored = written.reverse().map(({ name, file, earlier }) => {
    const path = join(root, file);
    const asBefore = (): boolean => digestAt(path) === (earlier && digest(earlier));
    try {
      if (asBefore()) return true;
      if (earlier === null) removeFile(path);
      else writeWhole(path, earlier);
      onWrite?.(name);
      return asBefore();
    } catch {
      return false;
    }
  });
  return restored.every(Boolean);
}
