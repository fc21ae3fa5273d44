import { useMemo } from "react";
import { upToCents } from "../../../shared/money.ts";
import { landedPath } from "../../../shared/takes/landed.ts";
import type { StoreValue } from "../../app/store.tsx";
import { writerErrorText } from "../../ui/wording/writer.ts";
import type { EpisodeData } from "../state/data.ts";
import { runPaid, useQuote } from "../state/writerAsks.ts";

/** The paid look at an episode's cut. */

export const watchTask = (productionId: string) => ({ task: "watch", productionId }) as const;

interface WatchQuote {
  /** The most that it costs, in whole cents. Not known while it is read, null where it can't be. */
  usd: number | null | undefined;
  /** Why it can't be, where main told. */
  why: string | undefined;
}

/** It follows what is looked at, not each take on its way. */
export function useWatchQuote(data: EpisodeData): WatchQuote {
  const { production, shots, characters, state, writable } = data;
  const { id } = production;
  const watched = useMemo(() => {
    const media = shots.flatMap(({ picture, read, selectedTake }) =>
      [picture, read, selectedTake].map((take) => landedPath(state.generations, take)),
    );
    return JSON.stringify([id, shots, characters, media]);
  }, [id, shots, characters, state.generations]);
  const quote = useQuote(writable ? watched : undefined, watched, () => mivo.quoteWatch(id));
  return {
    usd: quote?.usd == null ? quote && null : upToCents(quote.usd),
    why: quote?.why && writerErrorText(quote.why),
  };
}

export const watchEpisode = (
  { production: { id }, state: { root } }: EpisodeData,
  usd: number,
  toast: StoreValue["toast"],
): Promise<boolean> => runPaid(toast, root, watchTask(id), () => mivo.watchEpisode(id, usd));
