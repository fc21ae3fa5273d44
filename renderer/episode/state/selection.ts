import { createContext, useContext } from "react";
import { createEpisodeStore } from "./episodeStore.ts";

/** The shot that the creator has in hand. Each episode keeps its own until the window closes. */

export const selectedShots = createEpisodeStore<string | undefined>(undefined);

export interface ShotSelection {
  shotId: string | undefined;
  select(shotId: string | undefined): void;
}

/** The episode page provides it to its steps. */
export const ShotSelectionContext = createContext<ShotSelection>({
  shotId: undefined,
  select() {},
});

export const useShotSelection = (): ShotSelection => useContext(ShotSelectionContext);

/** The next or the one before, within the list. Without a current one: the first, or the last. */
export function stepInList(
  ids: readonly string[],
  current: string | undefined,
  step: 1 | -1,
): string | undefined {
  const at = current === undefined ? -1 : ids.indexOf(current);
  if (at < 0) return ids.at(step > 0 ? 0 : -1);
  return ids[Math.max(0, Math.min(at + step, ids.length - 1))];
}

/** So many steps at once, as between the rows of a grid. */
export function stepBy(
  ids: readonly string[],
  current: string | undefined,
  count: number,
): string | undefined {
  if (count === 0) return current;
  const step = count > 0 ? 1 : -1;
  if (current === undefined) return stepInList(ids, current, step);
  return Array.from({ length: Math.abs(count) }).reduce<string | undefined>(
    (id) => stepInList(ids, id, step),
    current,
  );
}
