import { isAbsolute, resolve } from "node:path";
import type { FolderHold, HeldFolder, OpenedFolder, ProjectView } from "../../../shared/folder.ts";
import { hasChannel } from "../../../shared/folderAccess.ts";
import type { ProjectFile } from "../../../shared/records.ts";
import { isOnItsWay } from "../../../shared/takes/money.ts";
import { restoreRescued } from "../../agent/answersWaiting.ts";
import type { Desk } from "../../agent/desk.ts";
import type { Writer } from "../../agent/writer.ts";
import type { LockHolder } from "../../store/lockFile.ts";
import type { Acquired } from "../../store/locks.ts";
import { completePending } from "../../store/manifests.ts";
import { isProject } from "../../store/paths.ts";
import { asksNewerDesk, migrateProjectFile } from "../../store/projectFile.ts";
import { inWords, projectFileIn } from "../../store/projectFileIn.ts";
import { folderIdentity } from "../../store/projectFolder.ts";
import { isDiskFull, now } from "../../store/recordFiles.ts";
import { writesOnOpen } from "../../store/samples.ts";
import { ProjectStore } from "../../store/store.ts";
import { timeOf } from "../../strings/amounts.ts";
import { tm } from "../../strings/lookup.ts";
import type { OpenFolder } from "../openFolder.ts";
import type { RecentEntry, Settings } from "../settings.ts";
import { bringOutputs } from "./formerPlace.ts";
import { calledBy, channelIn } from "./names.ts";
import type { Places } from "./places.ts";

/** How folders are opened and left: to write them, which one desk does at a time, or to read them. */

export type Opening =
  | { held: LockHolder }
  | { writes: boolean; readOnly: boolean; newer: boolean; full?: true; linked?: true };

export interface OpeningAsk {
  root: string;
  onlyToRead: boolean;
  sample: boolean;
  /** Whether the folder asks for a newer desk. */
  newer(root: string): boolean;
  /** Nothing where the disk has no room for a lock. */
  acquire(root: string): Acquired | undefined;
  release(root: string): void;
}

export function openingOf({ root, onlyToRead, sample, ...desk }: OpeningAsk): Opening {
  const newer = desk.newer(root);
  const readOnly = onlyToRead || newer;
  if (!writesOnOpen({ sample, readOnly })) return { writes: false, readOnly, newer };
  const lock = desk.acquire(root);
  if (!lock) return { writes: false, readOnly: true, newer: false, full: true };
  if (!lock.ok && "linked" in lock) {
    return { writes: false, readOnly: true, newer: false, linked: true };
  }
  if (!lock.ok) return { held: lock.holder };
  if (!desk.newer(root)) return { writes: true, readOnly: false, newer: false };
  // A newer desk wrote the folder just before the lock was taken.
  desk.release(root);
  return { writes: false, readOnly: true, newer: true };
}

export interface FoldersDeps {
  folder: OpenFolder;
  desk: Pick<Desk, "locks" | "runner" | "jobs" | "prepaidTakes" | "rescue" | "version">;
  settings: Settings;
  places: Places;
  writer: Pick<Writer, "settleOrphans" | "settleOrphanDrafts">;
  /** Told after each opening and closing. */
  changed(): void;
}

export interface Folders {
  /** Fails, in the creator's words, also for a folder that is open now and that the list of shows could not take. */
  open(root: string, wish?: { readOnly?: boolean }): OpenedFolder;
  /** Fails, in the creator's words, when another desk holds the folder. The list of shows may take it later. */
  openToWrite(root: string): ProjectView;
  /** To read it where another desk holds it. Answers whether it opened. */
  openForNews(root: string): boolean;
  close(): void;
  /** The next start opens no folder, unless another one is opened until then. */
  forgetLast(): void;
  /** Follows the takes that are on their way in the open folder, where this desk writes it. */
  resumeTakes(): void;
  /** The creator is back at the window: a take that takes long, or that its provider had lost, may be there by now. */
  cameBack(): void;
  /** A file of the open folder is missing, and maybe all of it: its disk may be away. */
  missesFile(): void;
  /** Keeps the locks fresh; the open folder is only read from the moment that its lock is lost. */
  heartbeat(): void;
}

/** Takes that nobody follows any more are asked about no more often. */
const LOOK_AGAIN_MS = 10 * 60_000;

export function createFolders(deps: FoldersDeps): Folders {
  const { folder, settings, places, writer, changed } = deps;
  const { locks, runner, jobs, prepaidTakes, rescue, version } = deps.desk;
  /** The folder that was opened last, as the list of shows has it. */
  let entry: RecentEntry | undefined;
  /** Why the list lacks that, if it does. */
  let unlisted: unknown;
  /** Whether the settings still name a folder that was left as the last one. */
  let isLastLeft = false;
  /** Where renamed folders were, by their identity, until what landed there has been brought. */
  const formerRoots = new Map<string, string>();
  /** The open folder, when the last beat did not find it in its place. */
  let away: string | undefined;
  /** When the takes of the open folder were last picked up: by a clock that nobody sets back. */
  let resumedAt = 0;

  /** The open folder, while this desk has its lock. */
  const lockedRoot = (): string | undefined =>
    folder.writesHere() ? folder.store()?.root : undefined;

  /** All of them, or some. */
  function resumeTakes(some?: (store: ProjectStore) => ReadonlySet<string>): void {
    const store = folder.store();
    if (!store || !folder.writesHere()) return;
    if (!some) resumedAt = performance.now();
    quietly(() => {
      runner.resume(store, some?.(store));
      for (const take of store.state().generations.filter(isOnItsWay)) prepaidTakes.note(take);
      const place = { root: store.root, folderId: store.file().id };
      jobs.resumed(place, (id) => store.hasGeneration(id));
    });
  }

  function acquire(root: string): Acquired | undefined {
    try {
      return locks.acquire(root);
    } catch (error) {
      if (!isDiskFull(error)) throw error;
      // A lock that this desk has and only can't renew still keeps the others out.
      return locks.ours(root) ? { ok: true } : undefined;
    }
  }

  /** What an earlier desk left unfinished in a folder that this one writes now. */
  function finishChanges(root: string): void {
    quietly(() => completePending(root, { session: locks.session(root) }));
    migrateProjectFile(root);
  }

  function enter(root: string, opening: Exclude<Opening, { held: LockHolder }>): ProjectStore {
    const { writes, readOnly, newer, full, linked } = opening;
    const before = lockedRoot();
    if (writes) finishChanges(root);
    const since = locks.holder(root)?.since ?? now();
    const hold: FolderHold = readOnly
      ? {
          ...{ writer: false, since },
          ...(newer && { newer }),
          ...(full && { full }),
          ...(linked && { linked }),
        }
      : { writer: true };
    try {
      const store = folder.enter(root, hold);
      away = undefined;
      if (before && !(writes && before === root)) locks.release(before);
      return store;
    } catch (error) {
      if (writes && before !== root) locks.release(root);
      throw inWords(error);
    }
  }

  /** Before the list of shows has its new place: only that tells the former one. */
  function lookWhereItWas(store: ProjectStore): void {
    const identity = folderIdentity(store.root);
    const listed = settings.read().recent.find((one) => one.identity === identity);
    if (listed && listed.root !== store.root) formerRoots.set(identity, listed.root);
    const formerRoot = formerRoots.get(identity);
    if (formerRoot === undefined || !folder.writesHere()) return;
    bringOutputs(store, formerRoot);
    formerRoots.delete(identity);
  }

  function entryOf(store: ProjectStore): RecentEntry {
    const { root } = store;
    const identity = folderIdentity(root);
    return { root, identity, ...channelIn(root, store.file()), openedAt: now() };
  }

  /** Answers whether the list of shows took the open folder, or the one that was left. */
  function list(): boolean {
    try {
      const store = folder.store();
      if (store) entry = entryOf(store);
      if (entry) settings.opened(entry);
      unlisted = undefined;
    } catch (error) {
      unlisted = error;
    }
    return unlisted === undefined;
  }

  function openAnyway(path: string, { readOnly = false } = {}): OpenedFolder {
    if (!isAbsolute(path) || !isProject(path)) throw new Error(tm("errors.notAProject"));
    const root = resolve(path);
    if (!places.allows(root)) {
      throw new Error(tm("errors.standInOnly", { folder: places.shown(places.mivoHome) }));
    }
    const file = projectFileIn(root);
    const opening = openingOf({
      root,
      onlyToRead: readOnly || !file.show,
      sample: file.sample === true,
      newer: (folder) => asksNewerDesk(folder, version),
      acquire,
      release: locks.release,
    });
    if ("held" in opening) return { held: heldBy(root, file, opening.held) };
    if (opening.full && folder.access().full && folder.store()?.root === root) return folder.view();

    const store = enter(root, opening);
    if (opening.writes) {
      quietly(() => writer.settleOrphans(store));
      quietly(() => writer.settleOrphanDrafts(store));
    }
    quietly(() => lookWhereItWas(store));
    list();
    resumeTakes();
    changed();
    return folder.push() ?? folder.view();
  }

  function open(path: string, wish?: { readOnly?: boolean }): OpenedFolder {
    const opened = openAnyway(path, wish);
    if ("held" in opened || unlisted === undefined) return opened;
    throw isDiskFull(unlisted) ? new Error(tm("errors.openedUnlisted")) : unlisted;
  }

  function forgetLast(): void {
    try {
      settings.save({ last: undefined });
      isLastLeft = false;
    } catch {
      // Nobody is kept in a show by that.
      isLastLeft = true;
    }
  }

  /**
   * Once there is room, the list of shows takes the folder that it lacks, and one that is only read because its disk was
   * full is opened again.
   */
  function lookForRoom(): void {
    const isLate = unlisted !== undefined && list();
    if (isLate) changed();
    if (!folder.store() && (isLate || isLastLeft)) forgetLast();
    const root = folder.access().full ? folder.store()?.root : undefined;
    if (root === undefined || !isProject(root)) return;
    quietly(() => {
      const opened = openAnyway(root);
      if (!("held" in opened)) return;
      folder.lose(opened.held.since);
      folder.push();
    });
  }

  function heartbeat(): void {
    lookForRoom();
    const lost = locks.beat();
    const store = folder.store();
    if (!store) return;
    const { root } = store;
    const wasAway = away === root;
    // A folder that was moved, or whose disk is away, is no other desk's: each press says so itself.
    away = isProject(root) ? undefined : root;
    if (away) {
      if (!wasAway) folder.tellAway();
      return;
    }
    if (!folder.writesHere()) {
      if (wasAway) folder.push();
      return;
    }
    if (lost.includes(root)) folder.lose(now());
    else {
      // A disk that was full may have room again. What comes of it is told as it is written.
      if (wasAway) resumeTakes();
      else if (runner.behind(store).size > 0) resumeTakes(runner.behind);
      const restored = restoreRescued(store, rescue, jobs.agentIds());
      // What did not take the answer did not take its cost either.
      if (restored > 0) quietly(() => writer.settleOrphans(store));
      if (!wasAway && restored === 0) return;
    }
    folder.push();
  }

  /** The window is told at once where the open folder has gone from its place, or is back in it. */
  function lookForFolder(): void {
    const root = folder.store()?.root;
    if (root && isProject(root) === (away === root)) heartbeat();
  }

  return {
    open,
    resumeTakes: () => resumeTakes(),
    missesFile: lookForFolder,
    cameBack() {
      // They may come from mending a file by hand.
      folder.lookAround();
      lookForRoom();
      // They may come from renaming the folder, or from bringing its disk back.
      lookForFolder();
      if (performance.now() - resumedAt < LOOK_AGAIN_MS) return;
      resumedAt = performance.now();
      resumeTakes(runner.worthALook);
    },
    openToWrite(root) {
      const opened = openAnyway(root);
      if (!("held" in opened)) return opened;
      const menu = `${tm("menu.file")} › ${tm("menu.openFolder")}`;
      throw new Error(tm("errors.heldElsewhere", { time: timeOf(opened.held.since), menu }));
    },
    openForNews(root) {
      try {
        if ("held" in openAnyway(root)) openAnyway(root, { readOnly: true });
        return true;
      } catch {
        return false;
      }
    },
    forgetLast,
    close() {
      if (unlisted !== undefined) list();
      forgetLast();
      const root = lockedRoot();
      folder.leave();
      if (root) locks.release(root);
      changed();
    },
    heartbeat,
  };
}

function heldBy(root: string, file: ProjectFile, { since, version }: LockHolder): HeldFolder {
  const { entries, reason } = new ProjectStore(root).readBible();
  const channel = reason !== undefined || hasChannel({ file, bible: entries });
  return { root, name: calledBy(root, file).name, since, version, channel };
}

/** What an earlier desk left behind must not keep the creator out of the folder. */
function quietly(work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error("Something in the folder was left as it is:", error);
  }
}
