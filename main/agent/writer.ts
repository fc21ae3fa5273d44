import { isGone } from "../../shared/catalog/gone.ts";
import type { Take } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { waitsForCheck } from "../../shared/writer/originality.ts";
import { clipSound } from "../cut/clipSound.ts";
import type { ShowHandlerDeps } from "../handlers/deps.ts";
import type { Media } from "../providers/contracts.ts";
import type { Quote } from "../runner/admission.ts";
import type { CeilingAsk } from "../runner/ceilings.ts";
import type { ProjectStore } from "../store/store.ts";
import type { Desk } from "./desk.ts";
import { landKeptDraft } from "./landing.ts";
import { type Balances, createBalances } from "./money/balances.ts";
import { createTakeNews } from "./money/takeNews.ts";
import { createTakeQuote } from "./money/takeQuote.ts";
import { settleOrphanDrafts, settleOrphans } from "./orphans.ts";
import { quoteAgent, quoteWriting } from "./quotes.ts";
import { createRun } from "./run.ts";
import { episodeCeiling } from "./runMoney.ts";
import { requireStore, writerLabel, writerText } from "./runPlan.ts";

/** What the desk asks of the writer and of its money. */
export interface Writer extends Balances {
  /** What the show's handlers need of it. */
  forShows: Pick<
    ShowHandlerDeps,
    "quote" | "quoteWriting" | "modelLabel" | "isGone" | "run" | "landKept"
  >;

  /** What a take would cost now, and what holds it back. Waits for nothing. */
  quote(request: TakeRequest): Quote;
  /** Fails, in the creator's words, when an episode would pass its ceiling. */
  episodeCeiling(asks: readonly CeilingAsk[]): void;
  /** Whether the show's designs have to be checked before this picture is drawn. */
  waitsForCheck(request: TakeRequest): boolean;

  /** Told every take record that the runner writes. */
  emit(take: Take, root: string): void;
  /** The sound of a folder's clip, which the runner has spoken again. */
  audioOf(root: string, path: string): Promise<Media>;

  /* When a folder was opened to write */
  settleOrphans(store: ProjectStore): void;
  settleOrphanDrafts(store: ProjectStore): void;
}

export function createWriter(desk: Desk): Writer {
  const balances = createBalances(desk);
  return {
    ...balances,
    forShows: {
      quote: (ask, newShow) => quoteAgent(desk, ask, newShow),
      quoteWriting: (task) => quoteWriting(desk, task),
      modelLabel: (key) => writerLabel(desk, key),
      isGone: (key) => isGone(writerText(desk), key),
      run: createRun(desk, balances),
      landKept(store, draft, task) {
        try {
          return landKeptDraft(desk, store, draft, task);
        } finally {
          desk.pushState();
        }
      },
    },
    quote: createTakeQuote(desk, balances),
    episodeCeiling: (asks) => episodeCeiling(requireStore(desk).state(), asks),
    waitsForCheck(request) {
      const { file, characters } = requireStore(desk).state();
      return file.show !== undefined && waitsForCheck(file.show, characters, request);
    },
    emit: createTakeNews(desk, balances),
    audioOf: (root, path) => clipSound(root, path, desk),
    settleOrphans: (store) => settleOrphans(desk, store),
    settleOrphanDrafts: (store) => settleOrphanDrafts(desk, store),
  };
}
