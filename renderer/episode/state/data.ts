import { useMemo, useState } from "react";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { showFor } from "../../../shared/crews/copies.ts";
import type { Lengths } from "../../../shared/cut/sound.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import { folderAccess, mayWrite } from "../../../shared/folderAccess.ts";
import type { Character, Production, Shot, Show } from "../../../shared/records.ts";
import { keep } from "../../app/keep.ts";
import { useStore } from "../../app/store.tsx";
import { type WorkItem, type WorkPlan, workPlan } from "../../takes/plan.ts";
import type { RequestContext } from "../../takes/requests/models.ts";
import { productionIn, type SlotKey, shotsOf } from "../../takes/slots.ts";
import { useAwaitedSlots } from "./autoPick.ts";
import { type EpisodeKey, episodeKey } from "./episodeStore.ts";
import { episodeMediaPaths, useMediaLengths } from "./lengths.ts";
import { type EpisodeRecords, episodeRecords } from "./records.ts";

/** What every step of an open episode shows and asks for. It stays the same until something in it changes. */
export interface EpisodeData {
  /** Under which the window keeps what is the episode's own. */
  key: EpisodeKey;
  /** With the episode's takes alone: money is counted over all those of the folder. */
  state: EpisodeRecords;
  /** As the episode is made, and as the record holds it. */
  show: Show;
  showRecord: Show;
  production: Production;
  n: number;
  shots: Shot[];
  characters: readonly Character[];
  catalog: Catalog | undefined;
  /** None without a catalog. */
  ctx: RequestContext | undefined;
  /** None where it can't be built. */
  work: WorkPlan | undefined;
  lengths: Lengths;
  writable: boolean;
}

interface Beside {
  catalog: Catalog | null;
  lengths: Lengths;
  /** Whose take is there and about to be chosen. */
  awaited: ReadonlySet<SlotKey>;
  writable: boolean;
}

/** Nothing where the folder holds no such episode. */
export function episodeData(
  state: EpisodeRecords,
  productionId: string,
  { catalog, lengths, awaited, writable }: Beside,
): EpisodeData | undefined {
  const { show: showRecord } = state.file;
  const production = productionIn(state, productionId);
  if (!showRecord || !production) return undefined;
  const { characters, generations } = state;
  const ctx = catalog ? { show: showRecord, characters, catalog } : undefined;
  return {
    state,
    showRecord,
    production,
    characters,
    ctx,
    lengths,
    writable,
    key: episodeKey(state, productionId),
    show: showFor(showRecord, production),
    n: production.episode ?? 1,
    shots: shotsOf(production),
    catalog: catalog ?? undefined,
    work: ctx && planOf(() => workPlan(ctx, production, generations, lengths), awaited),
  };
}

/** A record that was edited by hand may name what is not there. */
function planOf(build: () => WorkPlan, awaited: ReadonlySet<SlotKey>): WorkPlan | undefined {
  const settled = (item: WorkItem): WorkItem =>
    awaited.has(item.key) ? { ...item, running: true } : item;
  try {
    const { prep, board, reads, film, music } = build();
    return {
      prep: prep.map(settled),
      board: board.map(settled),
      reads: reads.map(settled),
      film: film.map(settled),
      ...(music && { music: settled(music) }),
    };
  } catch {
    return undefined;
  }
}

export const isWritable = (view: ProjectView): boolean => !mayWrite(folderAccess(view));

export function useEpisodeData(view: ProjectView, productionId: string): EpisodeData | undefined {
  const { catalog } = useStore();
  const { root, file, characters, productions, generations } = view;
  const state = useKept(
    useMemo(
      () => episodeRecords({ root, file, characters, productions, generations }, productionId),
      [root, file, characters, productions, generations, productionId],
    ),
  );
  const production = productionIn(state, productionId);
  const paths = production ? episodeMediaPaths(state.generations, production) : [];
  const lengths = useKept(useMediaLengths(root, paths));
  const awaited = useAwaitedSlots(episodeKey(view, productionId));
  const writable = isWritable(view);
  return useMemo(
    () => episodeData(state, productionId, { catalog, lengths, awaited, writable }),
    [state, productionId, catalog, lengths, awaited, writable],
  );
}

/** The value before, for as long as the next one reads the same. */
function useKept<T>(next: T): T {
  const [kept, setKept] = useState(next);
  const value = keep(kept, next);
  if (value !== kept) setKept(value);
  return value;
}
