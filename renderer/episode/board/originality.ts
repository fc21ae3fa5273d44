import { useMemo } from "react";
import { upToCents } from "../../../shared/money.ts";
import { useProject, useToast } from "../../app/store.tsx";
import type { EpisodeData } from "../state/data.ts";
import { runPaid, useQuote, useRunningSince } from "../state/writerAsks.ts";

/** Before the board is drawn: are the show's designs its own? */

const TASK = { task: "originality" } as const;

export interface OriginalityCheck {
  /** Not known while it is read, or not needed; null where it can't be. */
  usd: number | null | undefined;
  busy: boolean;
  press(): void;
}

export function useOriginalityCheck(
  { showRecord, characters, writable, state: { root } }: EpisodeData,
  needed: boolean,
): OriginalityCheck {
  const toast = useToast();
  const { look, places } = showRecord;
  const designs = useMemo(
    () => JSON.stringify([look, places, characters]),
    [look, places, characters],
  );
  const wanted = needed && writable ? TASK.task : undefined;
  const quote = useQuote(wanted, designs, () => mivo.quoteOriginality());
  const usd = typeof quote?.usd === "number" ? upToCents(quote.usd) : quote && null;
  const busy = useRunningSince(useProject(), TASK) !== undefined;
  return {
    ...{ usd, busy },
    press() {
      if (typeof usd !== "number" || busy) return;
      void runPaid(toast, root, TASK, () => mivo.checkOriginality(usd));
    },
  };
}
