import type { ShowIntent } from "../../../shared/intents.ts";
import { characterFile, PROJECT_FILE, productionFile } from "../paths.ts";
import { UnreadableRecord } from "../recordFiles.ts";
import type { Revisions } from "../revisions.ts";
import { restoreUnchanged } from "./changed.ts";
import { type CommandState, Refused } from "./command.ts";
import { requireProduction } from "./lookUps.ts";
import { INTENT_META } from "./meta.ts";

/** Whether a change was made on records that have moved on since. */

/** The record files that the change rests on. The desk's own changes take the records as they are. */
function touches(intent: ShowIntent): string[] {
  if (INTENT_META[intent.type].stale === "none") return [];
  if (intent.type === "restoreShowRecords") {
    const { show, characters = [], productions = [] } = intent.records;
    return [
      ...(show === undefined ? [] : [PROJECT_FILE]),
      ...characters.map(({ id }) => characterFile(id)),
      ...productions.map(({ id }) => productionFile(id)),
    ];
  }
  if (intent.type === "useShowCrew") return [PROJECT_FILE, productionFile(intent.productionId)];
  if (intent.type === "editCast") return [characterFile(intent.character.id)];
  if ("productionId" in intent) return [productionFile(intent.productionId)];
  if ("characterId" in intent) return [characterFile(intent.characterId)];
  return [PROJECT_FILE];
}

const cue = (music: string | undefined): string => music?.trim() ?? "";

function holds(intent: ShowIntent, state: CommandState): boolean {
  switch (intent.type) {
    case "restoreShowRecords":
      return restoreUnchanged(intent, state);
    case "editShowScene": {
      const { sequences } = requireProduction(state, intent.productionId);
      const scene = sequences.find(({ id }) => id === intent.sceneId);
      return scene !== undefined && cue(scene.music) === cue(intent.expect.music);
    }
    case "editBrief": {
      const now: Record<string, unknown> = {
        ...requireProduction(state, intent.productionId).brief,
      };
      const seen: Record<string, unknown> = { ...intent.expect };
      return Object.entries(intent.patch)
        .filter(([, value]) => value !== undefined)
        .every(([field]) => (now[field] ?? null) === (seen[field] ?? null));
    }
    default:
      return false;
  }
}

/** Whether the change still holds over records that were written since it was made. */
function unchanged(intent: ShowIntent, state: CommandState): boolean {
  try {
    return holds(intent, state);
  } catch (error) {
    if (error instanceof Refused || error instanceof UnreadableRecord) return false;
    throw error;
  }
}

/** Whether the change was made on a revision that the records have left, and no longer holds. */
export const stale = (
  intent: ShowIntent,
  state: CommandState,
  revs: Pick<Revisions, "changedSince">,
  rev: number,
): boolean =>
  touches(intent).some((file) => revs.changedSince(file, rev)) && !unchanged(intent, state);
