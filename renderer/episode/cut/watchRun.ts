import { useMemo } from "react";
import { upToCents } from "../../../shared/money.ts";
import { landedPath } from "../../../shared/takes/landed.ts";
import type { StoreValue } from "../../app/store.tsx";
import type { EpisodeData } from "../state/data.ts";
import { runPaid, useQuote } from "../state/writerAsks.ts";

/** The paid look at an episode's cut. */

export const watchTask = (productionId: string) => ({ task: "watch", productionId }) as const;

/** The most that it costs, in whole cents. It follows what is looked at, not each take on its way. */
export function useWatchPrice(data: EpisodeData): number | null | undefined {
  const { production, shots, characters, state, writable } = data;
  const { id } = production;
  const watched = useMemo(() => {
    const media = shots.flatMap(({ picture, read, selectedTake }) =>
      [picture, read, selectedTake].map((take) => landedPath(state.generations, take)),
    );
    return JSON.stringify([id, shots, characters, media]);
  }, [id, shots, characters, state.generations]);
  const quote = useQuote(writable ? watched : undefined, watched, () => mivo.quoteWatch(id));
  return quote?.usd == null ? quote && null : upToCents(quote.usd);
}

export const watchEpisode = (
  { production: { id }, state: { root } }: EpisodeData,
  usd: number,
  toast: StoreValue["toast"],
): Promise<boolean> => runPaid(toast, root, watchTask(id), () => mivo.watchEpisode(id, usd));
