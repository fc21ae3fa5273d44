import type { WindowIntent } from "../../../shared/intents.ts";
import type { LandedUndo } from "../../../shared/writer/events.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { keep } from "../../app/keep.ts";
import { createEpisodeStore, type EpisodeKey, episodeKey } from "./episodeStore.ts";

/** The changes of each episode that can be undone, the newest last. */

/** What undoes one of them, in order. */
export type UndoStep = readonly WindowIntent[];

const steps = createEpisodeStore<readonly UndoStep[]>([]);

/** It holds whole records. What reads in them as in the folder is no second copy: a day's work has hundreds of steps. */
function lean(inverse: WindowIntent): WindowIntent {
  const view = currentFolderSnapshot();
  if (inverse.type !== "restoreShowRecords" || !view) return inverse;
  const named = <T extends { id: string }>(records: readonly T[]) =>
    records.map((record) => ({ id: record.id, record }));
  const held = {
    show: view.file.show,
    characters: named(view.characters),
    productions: named(view.productions),
  };
  return keep({ records: held, expect: held }, inverse);
}

export function pushUndoStep(episode: EpisodeKey, step: UndoStep): void {
  if (step.length > 0) steps.set(episode, [...steps.get(episode), step.map(lean)]);
}

/** For a change that was made elsewhere than by the episode's own edits. */
export const pushUndo = (episode: EpisodeKey, inverse: WindowIntent | null): void =>
  pushUndoStep(episode, inverse ? [inverse] : []);

/** The runs whose Undo is kept: what a page missed, it may both find as it begins and be told. */
const kept = new Set<string>();

function keepLanded({ runId, root, productionId, inverse }: LandedUndo): void {
  if (kept.has(runId)) return;
  kept.add(runId);
  pushUndo(episodeKey({ root }, productionId), inverse);
}

/**
 * Keeps how to undo what the writer changes in episodes, until the function that it answers is called. The page may be
 * younger than a run, and so have no answer to wait for.
 */
export function followWriter(): () => void {
  mivo.boot.undos.forEach(keepLanded);
  return mivo.onAgent((event) => {
    if (event.type === "done" && event.undo) keepLanded({ runId: event.runId, ...event.undo });
  });
}

/** The newest, which is then no longer there. */
export function takeUndoStep(episode: EpisodeKey): UndoStep | undefined {
  const all = steps.get(episode);
  if (all.length > 0) steps.set(episode, all.slice(0, -1));
  return all.at(-1);
}

export const useCanUndo = (episode: EpisodeKey): boolean => steps.use(episode).length > 0;
