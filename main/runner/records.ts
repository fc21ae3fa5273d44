import type { Take } from "../../shared/records.ts";
import { same } from "../../shared/values.ts";
import { isDiskFull } from "../store/recordFiles.ts";
import { type ProjectStore, withKept } from "../store/store.ts";

/** How the runner writes a take's record and tells the desk of it. */

/** Another loop or another desk may have landed the take meanwhile: its record is left as it is then. */
type Saved = "written" | "landed elsewhere";
export type Persisted = Saved | "refused";

export interface RecordDeps {
  /** The open folder's store. */
  store(): ProjectStore | undefined;
  /** Told every record that is written, or that should have been. */
  emit(take: Take, root: string): void;
  /** Told after every record that is written, and where one finds no room. */
  changed(): void;
  /** Whether a newer desk claimed the folder: its fields stay in the record then. */
  newer(root: string): boolean;
  sleep(ms: number): Promise<void>;
}

export interface TakeRecords {
  /** The folder that holds the take now: its creator may have renamed it since, and opened it again. */
  home(store: ProjectStore, take: Take): ProjectStore | undefined;
  /** Fails when the record can't be written. */
  save(store: ProjectStore, take: Take): Saved;
  /** Never fails: the desk is told of a take whose record is refused, too. */
  persist(store: ProjectStore, take: Take): Persisted;
  /** For records that money depends on. */
  persistFirmly(store: ProjectStore, take: Take): Promise<Persisted>;
  /** Tells of a take, with what its creator changed since it was sent: its runner does not know that. */
  tell(store: ProjectStore, take: Take): void;
  /** The records that were refused, by take: each knows more than the one on disk. */
  refused: Map<string, Take>;
  /** The takes whose job stands in no record yet, by their ids: without this desk nobody finds it again. */
  jobsOnlyHere: ReadonlySet<string>;
  /** The takes whose record or file waits for room on their folder's disk, by their ids, and how many bytes each needs. */
  withoutRoom: ReadonlyMap<string, number>;
  /** What refused the record of a take, or its file of so many bytes. */
  refusedBy(take: Take, cause: unknown, bytes?: number): void;
}

/** Where a record finds no room, the take's output still needs some. */
const OUTPUT_BYTES = 5_000_000;

const ATTEMPTS = 4;
const BETWEEN_ATTEMPTS_MS = 500;

const hasLanded = (take: Take): boolean => take.status === "succeeded" && take.output !== undefined;

export function createTakeRecords(deps: RecordDeps): TakeRecords {
  const { emit, changed, newer, sleep } = deps;
  const refused = new Map<string, Take>();
  const jobsOnlyHere = new Set<string>();
  const withoutRoom = new Map<string, number>();

  function home(store: ProjectStore, take: Take): ProjectStore | undefined {
    const holding = [store, deps.store()].find((one) => one?.hasGeneration(take.id));
    return holding ?? (store.isInPlace() ? store : undefined);
  }

  function tell(sentFrom: ProjectStore, take: Take): void {
    const store = home(sentFrom, take) ?? sentFrom;
    const onDisk = store.generation(take.id);
    emit(onDisk ? withKept(take, onDisk) : take, store.root);
  }

  function refusedBy({ id }: Take, cause: unknown, bytes = OUTPUT_BYTES): void {
    if (!isDiskFull(cause)) return;
    const before = withoutRoom.get(id);
    withoutRoom.set(id, Math.max(bytes, before ?? 0));
    if (before === undefined) changed();
  }

  function save(sentFrom: ProjectStore, take: Take): Saved {
    refused.set(take.id, take);
    let saved: Saved;
    try {
      saved = write(sentFrom, take);
    } catch (cause) {
      refusedBy(take, cause);
      throw cause;
    }
    refused.delete(take.id);
    jobsOnlyHere.delete(take.id);
    // A record is small: that of a take whose file found no room may find some.
    if (take.errorCode !== "not_saved") withoutRoom.delete(take.id);
    return saved;
  }

  function write(sentFrom: ProjectStore, take: Take): Saved {
    // Where no folder holds the take any more, the one that it was sent from refuses it.
    const store = home(sentFrom, take) ?? sentFrom;
    const onDisk = store.generation(take.id);
    if (onDisk && hasLanded(onDisk) && !hasLanded(take)) return "landed elsewhere";
    if (same(onDisk, take)) return "written";
    // A job that has the desk's own id is asked for by that.
    if (take.remote && !take.intent && !onDisk?.remote) jobsOnlyHere.add(take.id);
    store.saveGeneration(take, { keepOthers: newer(store.root) });
    tell(store, take);
    changed();
    return "written";
  }

  function persist(store: ProjectStore, take: Take): Persisted {
    try {
      return save(store, take);
    } catch {
      tell(store, take);
      return "refused";
    }
  }

  async function persistFirmly(store: ProjectStore, take: Take): Promise<Persisted> {
    let saved = persist(store, take);
    for (let attempt = 1; saved === "refused" && attempt < ATTEMPTS; attempt++) {
      await sleep(BETWEEN_ATTEMPTS_MS);
      saved = persist(store, take);
    }
    return saved;
  }

  return {
    ...{ home, save, persist, persistFirmly, tell, refused, jobsOnlyHere },
    ...{ withoutRoom, refusedBy },
  };
}
