import { useCallback } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import type { WindowIntent } from "../../../shared/intents.ts";
import { useToldFailure } from "../../app/attempt.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import type { EpisodeEdits } from "./changes.ts";

/** Levels are set by dragging: of those that wait for their turn, only the last is written. */

export interface LevelTarget {
  /** Names the level. */
  key: string;
  /** As the records hold it. */
  read(view: ProjectView): number;
  intentOf(view: ProjectView, level: number): WindowIntent;
}

/** The newest wish for each level. */
const wishes = new Map<string, symbol>();

/** Settles once the level is written, is found in place, or has given way to a later one. */
export async function queueLevelChange(
  { key, read, intentOf }: LevelTarget,
  level: number,
  change: EpisodeEdits["change"],
): Promise<void> {
  const wish = Symbol(key);
  wishes.set(key, wish);
  await change(async (apply) => {
    const view = currentFolderSnapshot();
    if (wishes.get(key) !== wish || !view || read(view) === level) return;
    await apply((newest) => intentOf(newest, level));
  });
}

export type LevelWriter = (target: LevelTarget, level: number) => Promise<void>;

export function useLevelWriter({ change }: Pick<EpisodeEdits, "change">): LevelWriter {
  const told = useToldFailure();
  return useCallback(
    (target, level) => told(queueLevelChange(target, level, change)),
    [told, change],
  );
}
