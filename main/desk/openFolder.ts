import { resolve } from "node:path";
import type { FolderHold, FolderState, ProjectView } from "../../shared/folder.ts";
import { type FolderAccess, mayWrite } from "../../shared/folderAccess.ts";
import type { Take } from "../../shared/records.ts";
import { same } from "../../shared/values.ts";
import { requireFormat } from "../store/projectFileIn.ts";
import { createRevs, type Revisions } from "../store/revisions.ts";
import { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";

/** The one folder that is open, and what the window is told of it. */
export interface OpenFolder {
  store(): ProjectStore | undefined;
  /** Fails, in the creator's words, where no folder is open. */
  required(): ProjectStore;
  access(): FolderAccess;
  /** Whether this desk may write the folder now. Not a sample: nobody writes those. */
  writesHere(): boolean;
  /** One more at each written record and at each opening. */
  clock(): number;
  revs(): Revisions;
  /** Fails when the folder can't be read; the one that was open before then stays open. */
  enter(root: string, hold: FolderHold): ProjectStore;
  /** Its lock is another desk's now. */
  lose(since: string): void;
  leave(): void;
  /** Fails when no folder is open, or when it can't be read. */
  view(): ProjectView;
  /** Tells the window at once, and answers what it told: nothing when the folder can't be read. */
  push(): ProjectView | null;
  /** Tells the window soon: many changes at a time are told once. */
  changed(): void;
  /** Tells the window soon of what others did to the folder, if they did anything. */
  lookAround(): void;
  /** Tells the window that the folder is not in its place, beside what it shows of it. */
  tellAway(): void;
}

interface Opened {
  store: ProjectStore;
  hold: FolderHold;
}

const SOON_MS = 20;
/** A look at every file of a large folder takes longer than a frame. */
const LOOK_AROUND_MS = 300;

/**
 * A take that was made and only waits for room is still to come, whatever its record says by then: as one that nobody has it
 * would be offered for money once more.
 */
const stillToCome = (take: Take): Take =>
  take.status === "uncertain" ? { ...take, status: take.remote ? "running" : "submitting" } : take;

export function createOpenFolder(
  tell: (view: ProjectView) => void,
  /** The takes and answers that find no room in a folder, by their ids. */
  withoutRoom: (store: ProjectStore) => readonly string[] = () => [],
  /** The takes that found none before the desk stopped, and are fetched again, by their ids. */
  fetchedAgain: (store: ProjectStore) => readonly string[] = () => [],
): OpenFolder {
  let open: Opened | undefined;
  let clock = 0;
  let revs = createRevs(0);
  let soon: NodeJS.Timeout | undefined;
  let told: ProjectView | undefined;
  let around: NodeJS.Timeout | undefined;
  /** Work goes on in a folder that was left, on the store that it began with: opened again, it is the same one. */
  const stores = new Map<string, WeakRef<ProjectStore>>();

  function storeOf(root: string): ProjectStore {
    const key = resolve(root);
    const known = stores.get(key)?.deref();
    if (known?.isInPlace()) return known;
    const store = new ProjectStore(root);
    store.onWrite = (file) => {
      if (open?.store !== store) return;
      clock += 1;
      revs.touch(file, clock);
    };
    stores.set(key, new WeakRef(store));
    return store;
  }

  /** A project file that doesn't read is no sample: writing it fails by itself. */
  function isSample({ store }: Opened): boolean {
    try {
      return store.file().sample === true;
    } catch {
      return false;
    }
  }

  const access = (): FolderAccess => ({
    sample: open !== undefined && isSample(open),
    readOnly: open !== undefined && !open.hold.writer,
    full: open !== undefined && !open.hold.writer && open.hold.full === true,
  });

  function opened(): Opened {
    if (!open) throw new Error(tm("errors.openFirst"));
    return open;
  }

  function viewBy(read: (store: ProjectStore) => FolderState): ProjectView {
    const { store, hold } = opened();
    const state = read(store);
    requireFormat(state.file);
    const view = { ...state, rev: clock, folder: hold };
    const waiting = withoutRoom(store);
    const coming = [...waiting, ...fetchedAgain(store)];
    if (coming.length === 0) return view;
    const generations = state.generations.map((take) =>
      coming.includes(take.id) ? stillToCome(take) : take,
    );
    return { ...view, generations, ...(waiting.length > 0 && { withoutRoom: waiting }) };
  }
  const view = (): ProjectView => viewBy((store) => store.state());

  function show(view: ProjectView): ProjectView {
    told = view;
    tell(view);
    return view;
  }

  function dropSoon(): void {
    clearTimeout(soon);
    soon = undefined;
  }

  /** What goes wrong in telling the window says nothing of the work that it is told of. */
  function push(): ProjectView | null {
    dropSoon();
    if (!open) return null;
    lookAround();
    try {
      return show(viewBy((store) => store.glance()));
    } catch (error) {
      console.error("The window could not be told of a change:", error);
      return null;
    }
  }

  /** What others did to the folder is told after what the creator waits for. */
  function lookAround(): void {
    around ??= setTimeout(tellOthers, LOOK_AROUND_MS).unref();
  }

  function tellOthers(): void {
    around = undefined;
    try {
      const now = view();
      if (same(now, told)) return;
      show(now);
      // What was to be told soon was among it.
      dropSoon();
    } catch {
      // The folder has gone: whoever needs it next says so.
    }
  }

  return {
    store: () => open?.store,
    required: () => opened().store,
    access,
    writesHere: () => open !== undefined && mayWrite(access()) === undefined,
    clock: () => clock,
    revs: () => revs,
    enter(root, hold) {
      const store = storeOf(root);
      store.state();
      open = { store, hold };
      clock += 1;
      revs = createRevs(clock);
      return store;
    },
    lose(since) {
      if (open) open = { ...open, hold: { writer: false, since } };
    },
    leave() {
      dropSoon();
      clearTimeout(around);
      around = undefined;
      told = undefined;
      open = undefined;
    },
    view,
    push,
    changed() {
      soon ??= setTimeout(push, SOON_MS);
    },
    lookAround,
    tellAway() {
      if (told) show({ ...told, away: true });
    },
  };
}
