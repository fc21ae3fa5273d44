import { randomBytes } from "node:crypto";
import {
  closeSync,
  existsSync,
  fsyncSync,
  linkSync,
  lstatSync,
  openSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join, resolve } from "node:path";
import { isRecord } from "../../shared/values.ts";
import {
  type FolderLock,
  LOCK_FILE,
  type LockHolder,
  type LockOnDisk,
  lockVerdict,
  NO_SESSION,
  readLock,
} from "./lockFile.ts";
import { ensureMivoDir, isMivoDirLinked } from "./paths.ts";
import { readText } from "./plainFiles.ts";
import { codeOf, isDiskFull, isMissing, PRIVATE, readJson, writeWhole } from "./recordFiles.ts";

export interface FolderLocksDeps {
  /** The profile folder, where the book of lock sessions lies. */
  userData: string;
  version: string;
  pid: number;
  now(): number;
  alive(pid: number): boolean;
  boot: string | undefined;
  random?(): string;
}

/** A folder where `.mivo` is a link has no place for a lock that another desk would find. */
export type Acquired =
  { ok: true } | { ok: false; holder: LockHolder } | { ok: false; linked: true };

export interface FolderLocks {
  acquire(root: string): Acquired;
  release(root: string): void;
  hold(root: string, jobId: string): void;
  unhold(root: string, jobId: string): void;
  releaseAll(): void;
  ours(root: string): boolean;
  holder(root: string): LockHolder | null;
  session(root: string): string;
  /** Keeps this desk's locks fresh, and answers the folders whose lock it has lost. */
  beat(): string[];
}

const ATTEMPTS = 3;
const UNWRITABLE: readonly unknown[] = ["EACCES", "EPERM", "EROFS"];

function lockOnDisk(file: string): LockOnDisk | undefined {
  let text: string;
  try {
    text = readText(file);
  } catch (error) {
    return isMissing(error) ? undefined : { lock: "unreadable" };
  }
  const lock = readLock(text);
  if (lock !== "unreadable") return { lock, text };
  const modifiedMs = statSync(file, { throwIfNoEntry: false })?.mtimeMs;
  return modifiedMs === undefined ? { lock, text } : { lock, text, modifiedMs };
}

/** What a stranger put in the place of the lock is no desk's, and none would ever let go of it. */
function removeOddLock(file: string): void {
  const found = lstatSync(file, { throwIfNoEntry: false });
  if (found && !found.isFile()) rmSync(file, { recursive: true });
}

/** Puts back a lock that was moved aside although another desk had just written it. */
function putBack(aside: string, file: string): void {
  try {
    linkSync(aside, file);
  } catch (error) {
    if (codeOf(error) !== "EEXIST" && !existsSync(file)) {
      renameSync(aside, file);
      return;
    }
  }
  rmSync(aside, { force: true });
}

export function createFolderLocks(deps: FolderLocksDeps): FolderLocks {
  const { userData, version, pid, now, alive, boot } = deps;
  const random = deps.random ?? (() => randomBytes(16).toString("hex"));
  const bookFile = join(userData, "locks.json");

  // By the folder's resolved path.
  const sessions = new Map<string, string>();
  const sinces = new Map<string, string>();
  /** The folders that could hold no lock, with the lock that was there nevertheless. */
  const unlockable = new Map<string, string | undefined>();
  const leaving = new Set<string>();
  const jobs = new Map<string, Set<string>>();

  const lockFile = (folder: string): string => join(folder, LOCK_FILE);
  const iso = (): string => new Date(now()).toISOString();

  function book(): Record<string, unknown> {
    const entries = readJson(bookFile);
    return isRecord(entries) ? entries : {};
  }

  function record(folder: string, session: string): void {
    try {
      writeWhole(bookFile, JSON.stringify({ ...book(), [folder]: session }, null, 2), PRIVATE);
    } catch {
      // Without its entry a dead desk's lock is taken over by its age, two minutes later.
    }
  }

  function lockText(session: string, since: string): string {
    const lock: FolderLock = { app: "Mivo", version, pid, session, since, beat: iso() };
    return `${JSON.stringify(boot === undefined ? lock : { ...lock, boot }, null, 2)}\n`;
  }

  /** Answers false when another desk was first. */
  function create(folder: string, session: string): boolean {
    let handle: number;
    try {
      handle = openSync(lockFile(folder), "wx");
    } catch (error) {
      if (codeOf(error) === "EEXIST") return false;
      throw error;
    }
    const since = iso();
    try {
      writeFileSync(handle, lockText(session, since));
      fsyncSync(handle);
    } catch (error) {
      rmSync(lockFile(folder), { force: true });
      throw error;
    } finally {
      closeSync(handle);
    }
    sinces.set(folder, since);
    return true;
  }

  const rewrite = (folder: string, session: string): void =>
    writeWhole(lockFile(folder), lockText(session, sinces.get(folder) ?? iso()));

  function holderIn(folder: string): LockHolder | null {
    const onDisk = lockOnDisk(lockFile(folder));
    if (onDisk === undefined) return null;
    if (onDisk.lock !== "unreadable") {
      const { app, version: holding, since } = onDisk.lock;
      return { app, version: holding, since };
    }
    const since = new Date(onDisk.modifiedMs ?? now()).toISOString();
    return { app: "Mivo", version: "", since };
  }

  const isOurs = (folder: string): boolean => {
    const onDisk = lockOnDisk(lockFile(folder));
    if (unlockable.has(folder)) return onDisk?.text === unlockable.get(folder);
    const lock = onDisk?.lock;
    return lock !== undefined && lock !== "unreadable" && lock.session === sessions.get(folder);
  };

  function writeWithoutLock(folder: string): Acquired {
    unlockable.set(folder, lockOnDisk(lockFile(folder))?.text);
    return { ok: true };
  }

  /** One look at the lock: taken, held by another desk, or to be judged again. */
  function attempt(folder: string, session: string): "taken" | "held" | "again" {
    const file = lockFile(folder);
    const onDisk = lockOnDisk(file);
    const booked = [...Object.values(book()), ...sessions.values()];
    const verdict = lockVerdict(onDisk, { now: now(), session, booked, boot, pid, alive });
    if (verdict === "held") return "held";
    if (verdict === "ours") {
      rewrite(folder, session);
      return "taken";
    }
    let created: boolean;
    if (verdict === "stale") {
      const aside = `${file}.${session}.stale`;
      try {
        renameSync(file, aside);
      } catch (error) {
        if (codeOf(error) === "ENOENT") return "again";
        throw error;
      }
      if (readText(aside) !== onDisk?.text) {
        putBack(aside, file);
        return "again";
      }
      try {
        created = create(folder, session);
      } catch (error) {
        // Its desk may only be asleep, and goes on writing when nobody took the folder over.
        putBack(aside, file);
        throw error;
      }
      rmSync(aside, { force: true });
    } else {
      created = create(folder, session);
    }
    if (!created || !isOurs(folder)) return "again";
    record(folder, session);
    return "taken";
  }

  function takeOver(folder: string, session: string): boolean {
    for (let tries = 0; tries < ATTEMPTS; tries++) {
      const outcome = attempt(folder, session);
      if (outcome !== "again") return outcome === "taken";
    }
    return false;
  }

  function forget(folder: string): void {
    sessions.delete(folder);
    sinces.delete(folder);
  }

  function leave(folder: string): void {
    leaving.delete(folder);
    if (unlockable.delete(folder)) return;
    try {
      if (isOurs(folder)) rmSync(lockFile(folder), { force: true });
    } catch {
      // A lock that stays behind goes stale; the folder is left all the same.
    }
    forget(folder);
  }

  const busy = (folder: string): boolean => (jobs.get(folder)?.size ?? 0) > 0;

  return {
    acquire(root) {
      const folder = resolve(root);
      leaving.delete(folder);
      if (isMivoDirLinked(folder)) return { ok: false, linked: true };
      try {
        ensureMivoDir(folder);
      } catch (error) {
        // It can hold a lock as soon as there is room: until then, several desks would write it.
        if (isDiskFull(error)) throw error;
        return writeWithoutLock(folder);
      }
      unlockable.delete(folder);
      const session = sessions.get(folder) ?? random();
      sessions.set(folder, session);
      try {
        removeOddLock(lockFile(folder));
        if (takeOver(folder, session)) return { ok: true };
      } catch (error) {
        // The lock may be this desk's already: it knows it again by its session.
        if (!UNWRITABLE.includes(codeOf(error))) throw error;
        forget(folder);
        return writeWithoutLock(folder);
      }
      forget(folder);
      return { ok: false, holder: holderIn(folder) ?? { app: "Mivo", version: "", since: iso() } };
    },
    release(root) {
      const folder = resolve(root);
      if (busy(folder)) leaving.add(folder);
      else leave(folder);
    },
    hold(root, jobId) {
      const folder = resolve(root);
      jobs.set(folder, (jobs.get(folder) ?? new Set()).add(jobId));
    },
    unhold(root, jobId) {
      const folder = resolve(root);
      jobs.get(folder)?.delete(jobId);
      if (busy(folder)) return;
      jobs.delete(folder);
      if (leaving.has(folder)) leave(folder);
    },
    releaseAll() {
      jobs.clear();
      leaving.clear();
      for (const folder of new Set([...sessions.keys(), ...unlockable.keys()])) leave(folder);
    },
    ours: (root) => isOurs(resolve(root)),
    holder: (root) => holderIn(resolve(root)),
    session: (root) => sessions.get(resolve(root)) ?? NO_SESSION,
    beat() {
      const lost = [...unlockable.keys()].filter((folder) => !isOurs(folder));
      for (const [folder, session] of sessions) {
        if (!isOurs(folder)) {
          lost.push(folder);
          continue;
        }
        try {
          rewrite(folder, session);
        } catch {
          // A lock that cannot be kept fresh goes stale; the next beat then finds it lost.
        }
      }
      return lost;
    },
  };
}
