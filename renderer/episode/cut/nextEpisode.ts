import type { Production } from "../../../shared/records.ts";
import { seasonLength } from "../../../shared/show/season.ts";
import { type WriteAsk, writingTask } from "../../../shared/writer/asks.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { byMark } from "../../app/marks.ts";
import { useProject, useToast } from "../../app/store.tsx";
import { translate } from "../../app/words.ts";
import { useIsShown } from "../../ui/useIsShown.ts";
import type { EpisodeData } from "../state/data.ts";
import { useAskQuote, useRunningSince, useWriteAsk } from "../state/writerAsks.ts";

export interface NextEpisode {
  n: number;
  /** None before it is written. */
  production: Production | undefined;
  /** The show has one more to write. */
  isToWrite: boolean;
  /** Also where another screen has it written. */
  isWriting: boolean;
  /** The most that writing it costs; null where that can't be read. */
  usd: number | null | undefined;
  /** Why it has no price, where main knows. */
  why: string | undefined;
  /** Opens it afterwards, for a creator who is still looking at this step. */
  write(): Promise<void>;
}

const numbered = (productions: readonly Production[], n: number): Production | undefined =>
  productions.find(({ episode }) => episode === n);

export function useNextEpisode(
  { n: present, show, state, writable }: EpisodeData,
  onOpen: (productionId: string) => void,
): NextEpisode {
  const project = useProject();
  const toast = useToast();
  const runWriteAsk = useWriteAsk();
  const n = present + 1;
  const ask: WriteAsk = { what: "episode", n };
  const production = numbered(state.productions, n);
  const isToWrite = !production && show.format !== "film" && present < seasonLength(show);
  const quote = useAskQuote(isToWrite && writable ? ask : undefined);
  const isWriting = useRunningSince(project, writingTask(ask)) !== undefined;

  const isShown = useIsShown();
  const usd = quote ? quote.usd : quote;

  async function write(): Promise<void> {
    if (!(await runWriteAsk(ask, usd, quote?.basis))) return;
    const view = currentFolderSnapshot();
    const written = view?.root === project.root ? numbered(view.productions, n) : undefined;
    const isInFront = isShown() && !document.querySelector(byMark("dialog-scrim"));
    if (written && isInFront) onOpen(written.id);
    else toast(translate("episode:cut.written", { n }), "ok");
  }

  return { n, production, isToWrite, isWriting, usd, why: quote?.why, write };
}
