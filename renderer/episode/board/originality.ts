import { useMemo, useState } from "react";
import { upToCents } from "../../../shared/money.ts";
import { useProject, useToast } from "../../app/store.tsx";
import { writerErrorText } from "../../ui/wording/writer.ts";
import type { EpisodeData } from "../state/data.ts";
import { runPaid, useQuote, useRunningSince } from "../state/writerAsks.ts";

/** Before the board is drawn: are the show's designs its own? */

const TASK = { task: "originality" } as const;

export interface OriginalityCheck {
  /** Not known while it is read, or not needed; null where it can't be. */
  usd: number | null | undefined;
  /** Why it can't be, where main told. */
  why: string | undefined;
  busy: boolean;
  /** Without a price it asks for that again. */
  press(): void;
}

export function useOriginalityCheck(
  { showRecord, characters, writable, state: { root } }: EpisodeData,
  needed: boolean,
): OriginalityCheck {
  const toast = useToast();
  const { look, places } = showRecord;
  const [round, setRound] = useState(0);
  const designs = useMemo(
    () => JSON.stringify([look, places, characters, round]),
    [look, places, characters, round],
  );
  const wanted = needed && writable ? TASK.task : undefined;
  const quote = useQuote(wanted, designs, () => mivo.quoteOriginality());
  const usd = typeof quote?.usd === "number" ? upToCents(quote.usd) : quote && null;
  const busy = useRunningSince(useProject(), TASK) !== undefined;
  return {
    usd,
    busy,
    why: quote?.why && writerErrorText(quote.why),
    press() {
      if (usd === null) setRound(round + 1);
      if (typeof usd !== "number" || busy) return;
      void runPaid(toast, root, TASK, () => mivo.checkOriginality(usd));
    },
  };
}
