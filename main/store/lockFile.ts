import { createHash } from "node:crypto";
import { isRecord } from "../../shared/values.ts";
import { MIVO_DIR } from "./paths.ts";
import { codeOf } from "./recordFiles.ts";

/** The lock file by which one desk writes a folder and the others only read it. */

export const LOCK_FILE = `${MIVO_DIR}/lock`;
export const BEAT_MS = 30_000;
/** Four missed heartbeats. */
const STALE_MS = 120_000;

/** What stands for the session of a desk that holds no lock of the folder. */
export const NO_SESSION = "none";

export interface FolderLock {
  app: "Mivo";
  version: string;
  pid: number;
  session: string;
  since: string;
  beat: string;
  boot?: string;
}

/** What the creator is told of a folder that another desk holds. */
export interface LockHolder {
  app: string;
  version: string;
  since: string;
}

export type LockVerdict = "free" | "ours" | "held" | "stale";

/** A lock as it lies on disk. One that does not read has its file's time, where that is known. */
export type LockOnDisk =
  { lock: FolderLock; text: string } | { lock: "unreadable"; text?: string; modifiedMs?: number };

export interface LockFacts {
  now: number;
  /** This desk's session for the folder. */
  session: string | undefined;
  /** The sessions with which this profile's desks took folders: one that was moved since keeps its lock's. */
  booked: readonly unknown[];
  boot: string | undefined;
  /** This process. */
  pid: number;
  alive(pid: number): boolean;
}

export function readLock(text: string): FolderLock | "unreadable" {
  let lock: unknown;
  try {
    lock = JSON.parse(text);
  } catch {
    return "unreadable";
  }
  if (!isRecord(lock)) return "unreadable";
  const { app, version, pid, session, since, beat, boot, ...rest } = lock;
  if (
    app !== "Mivo" ||
    typeof version !== "string" ||
    typeof session !== "string" ||
    typeof since !== "string" ||
    typeof beat !== "string" ||
    typeof pid !== "number" ||
    !Number.isInteger(pid)
  ) {
    return "unreadable";
  }
  const read = { ...rest, app, version, pid, session, since, beat } as const;
  return typeof boot === "string" ? { ...read, boot } : read;
}

export function lockVerdict(onDisk: LockOnDisk | undefined, facts: LockFacts): LockVerdict {
  if (onDisk === undefined) return "free";
  const old = (ms: number): boolean => facts.now - ms > STALE_MS;
  if (onDisk.lock === "unreadable") {
    return onDisk.modifiedMs !== undefined && old(onDisk.modifiedMs) ? "stale" : "held";
  }
  const { session, pid, boot, beat } = onDisk.lock;
  if (session === facts.session) return "ours";
  // A process id means something only for a desk of this profile, or of this boot of this machine.
  const known = facts.booked.includes(session) || (facts.boot !== undefined && boot === facts.boot);
  // This desk's own lock of another session came along with its folder: that was renamed, or is a copy.
  if (known && (pid === facts.pid || !facts.alive(pid))) return "stale";
  const beatMs = Date.parse(beat);
  return Number.isNaN(beatMs) || old(beatMs) ? "stale" : "held";
}

/** Tells whether a lock was written during this boot of this machine, without telling which machine that is. */
export const bootToken = (bootSession: string | undefined): string | undefined =>
  bootSession
    ? createHash("sha256").update(`mivo-boot-mark:${bootSession}`).digest("hex").slice(0, 32)
    : undefined;

export function processAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return codeOf(error) === "EPERM";
  }
}
