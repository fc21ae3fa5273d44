import type { Take } from "../../shared/records.ts";
import { same } from "../../shared/values.ts";
import type { ProjectStore } from "../store/store.ts";

/** How the runner writes a take's record and tells the desk of it. */

/** Another loop or another desk ended the take meanwhile: its record is left as it is. */
export class EndedElsewhere extends Error {
  override readonly name = "EndedElsewhere";
}

export interface RecordDeps {
  /** Told every record that is written, or that should have been. */
  emit(take: Take, root: string): void;
  /** Told after every record that is written. */
  changed(): void;
  /** Whether a newer desk claimed the folder: its fields stay in the record then. */
  newer(root: string): boolean;
  sleep(ms: number): Promise<void>;
}

export interface TakeRecords {
  /** Fails when the record can't be written. */
  save(store: ProjectStore, take: Take): void;
  /** Answers whether the record is written; the desk is told either way. */
  persist(store: ProjectStore, take: Take): boolean;
  /** For records that money depends on. */
  persistFirmly(store: ProjectStore, take: Take): Promise<boolean>;
  /** Tells of a take whose record could not be written. */
  tell(store: ProjectStore, take: Take): void;
}

const ATTEMPTS = 4;
const BETWEEN_ATTEMPTS_MS = 500;

const hasLanded = (take: Take): boolean => take.status === "succeeded" && take.output !== undefined;

export function createTakeRecords({ emit, changed, newer, sleep }: RecordDeps): TakeRecords {
  const tell = (store: ProjectStore, take: Take): void => emit(take, store.root);

  function save(store: ProjectStore, take: Take): void {
    const onDisk = store.generation(take.id);
    // A landed take is never written over by an older state of itself.
    if (onDisk && hasLanded(onDisk) && !hasLanded(take)) throw new EndedElsewhere();
    if (same(onDisk, take)) return;
    store.saveGeneration(take, { keepOthers: newer(store.root) });
    tell(store, take);
    changed();
  }

  function persist(store: ProjectStore, take: Take): boolean {
    try {
      save(store, take);
      return true;
    } catch (error) {
      if (error instanceof EndedElsewhere) throw error;
      tell(store, take);
      return false;
    }
  }

  async function persistFirmly(store: ProjectStore, take: Take): Promise<boolean> {
    for (let attempt = 1; !persist(store, take); attempt++) {
      if (attempt === ATTEMPTS) return false;
      await sleep(BETWEEN_ATTEMPTS_MS);
    }
    return true;
  }

  return { save, persist, persistFirmly, tell };
}
