import { useMemo } from "react";
import type { Take } from "../../../shared/records.ts";
import { createEpisodeStore, type EpisodeKey } from "./episodeStore.ts";

/** Which clips landed since the episode was first opened in this window, and were not watched yet. */

type Ids = ReadonlySet<string>;

const seen = createEpisodeStore<Ids | undefined>(undefined);

export const landedClipIds = (takes: readonly Take[], productionId: string): string[] =>
  takes.flatMap(({ id, kind, status, output, links }) =>
    kind === "video" && status === "succeeded" && output && links?.productionId === productionId
      ? id
      : [],
  );

/** The clips that an episode is opened with count as seen. Opened again, it keeps what it knows. */
export function seedFreshClips(episode: EpisodeKey, ids: readonly string[]): void {
  if (!seen.has(episode)) seen.set(episode, new Set(ids));
}

export function markClipWatched(episode: EpisodeKey, takeId: string): void {
  const known = seen.get(episode) ?? new Set();
  if (!known.has(takeId)) seen.set(episode, new Set([...known, takeId]));
}

/** None for an episode that was not seeded. */
const freshClipsOf = (known: Ids | undefined, ids: readonly string[]): Ids =>
  new Set(known ? ids.filter((id) => !known.has(id)) : []);

export function useFreshClips(
  episode: EpisodeKey,
  ids: readonly string[],
): { fresh: Ids; watched: (takeId: string) => void } {
  const known = seen.use(episode);
  return useMemo(
    () => ({
      fresh: freshClipsOf(known, ids),
      watched: (takeId) => markClipWatched(episode, takeId),
    }),
    [episode, known, ids],
  );
}
