import { existsSync, readdirSync, rmSync } from "node:fs";
import { basename, join, resolve } from "node:path";
import type { Draft } from "../../shared/records.ts";
import { isRecordId } from "../../shared/rules.ts";
import { isRecord } from "../../shared/values.ts";
import { draftFile, PROJECT_FILE } from "../store/paths.ts";
import { draftProblem, passes } from "../store/recordChecks.ts";
import { PRIVATE, readJson, writeWhole } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";

/**
 * Answers of writers that could not be saved into their project folder. They wait in the profile until the folder
 * takes them, while it is open to write here or at its next opening.
 */

const RESCUE_FOLDER = "answers-waiting";

export interface Rescue {
  /** Fails when the profile does not take the answer either: it is held here for as long as the desk runs. */
  save(root: string, draft: Draft): void;
  clear(id: string): void;
  forFolder(root: string): Draft[];
  /** Tries once more to save what is only held here, and answers how many answers a quit would lose. */
  unsaved(): number;
}

/** Another show may have the folder's name by now. */
function isYounger(root: string, { startedAt }: Draft): boolean {
  const file = readJson(join(root, PROJECT_FILE));
  return isRecord(file) && typeof file.createdAt === "string" && file.createdAt > startedAt;
}

interface Waiting {
  root: string;
  draft: Draft;
}

export function createRescue(profile: string): Rescue {
  const folder = join(profile, RESCUE_FOLDER);
  /** What no disk took, by the draft's id. */
  const held = new Map<string, Waiting>();

  function fileOf(id: string): string {
    if (!isRecordId(id)) throw new Error("unsafe draft id");
    return join(folder, `${id}.json`);
  }

  function save(answer: Waiting): void {
    const { id } = answer.draft;
    const file = fileOf(id);
    held.set(id, answer);
    writeWhole(file, JSON.stringify(answer), PRIVATE);
    held.delete(id);
  }

  function saved(): unknown[] {
    try {
      return readdirSync(folder)
        .filter((name) => name.endsWith(".json") && !held.has(basename(name, ".json")))
        .map((name) => readJson(join(folder, name)));
    } catch {
      return [];
    }
  }

  /** An answer belongs to the folder that it names, or to where its draft went when that was renamed. */
  function isOf(root: string, named: unknown, draft: Draft): boolean {
    const holdsDraft = (folder: string): boolean => existsSync(join(folder, draftFile(draft)));
    if (named === resolve(root)) return holdsDraft(root) || !isYounger(root, draft);
    return typeof named === "string" && holdsDraft(root) && !holdsDraft(named);
  }

  return {
    save: (root, draft) => save({ root: resolve(root), draft }),

    clear(id) {
      held.delete(id);
      try {
        rmSync(fileOf(id), { force: true });
      } catch {
        // The next opening of its folder clears it.
      }
    },

    forFolder(root) {
      return [...saved(), ...held.values()].flatMap((kept) => {
        if (!isRecord(kept) || !isRecord(kept.draft)) return [];
        const { draft } = kept;
        const reads = typeof draft.id === "string" && isRecordId(draft.id);
        return reads && passes<Draft>(draftProblem, draft) && isOf(root, kept.root, draft)
          ? [draft]
          : [];
      });
    },

    unsaved() {
      for (const answer of held.values()) {
        try {
          save(answer);
        } catch {
          // It stays held.
        }
      }
      return held.size;
    },
  };
}

/** Puts the waiting answers back as the folder's drafts and tells how many; those of runs that go on stay. */
export function restoreRescued(
  store: ProjectStore,
  rescue: Rescue,
  live: readonly string[],
): number {
  let restored = 0;
  for (const draft of rescue.forFolder(store.root)) {
    if (live.includes(draft.id)) continue;
    try {
      if (!store.record(draftFile(draft))?.settled) {
        store.saveDraft(draft);
        restored++;
      }
      rescue.clear(draft.id);
    } catch {
      // It goes on waiting.
    }
  }
  return restored;
}
