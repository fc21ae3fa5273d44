import { useSyncExternalStore } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import { createModuleStore } from "../../app/moduleStore.ts";

/** What the window keeps of each episode until it closes. */

/** An episode of one folder: a copied show has the same ids. */
export type EpisodeKey = `${string}\n${string}`;

export const episodeKey = ({ root }: Pick<ProjectView, "root">, productionId: string): EpisodeKey =>
  `${root}\n${productionId}`;

export interface EpisodeStore<T> {
  get(episode: EpisodeKey): T;
  set(episode: EpisodeKey, value: T): void;
  has(episode: EpisodeKey): boolean;
  /** For components: another value of this episode draws them again. */
  use(episode: EpisodeKey): T;
}

export function createEpisodeStore<T>(start: T): EpisodeStore<T> {
  const kept = createModuleStore<ReadonlyMap<EpisodeKey, T>>(new Map());
  const has = (episode: EpisodeKey): boolean => kept.get().has(episode);
  const get = (episode: EpisodeKey): T => kept.get().get(episode) ?? start;
  return {
    get,
    has,
    set: (episode, value) => kept.set(new Map(kept.get()).set(episode, value)),
    use: (episode) => useSyncExternalStore(kept.subscribe, () => get(episode)),
  };
}
