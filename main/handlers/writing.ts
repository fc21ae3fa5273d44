import type { HandlerResult, LandedRun } from "../../shared/handlerResult.ts";
import { type RereadAsk, type WriteAsk, writingTask } from "../../shared/writer/asks.ts";
import { mayRereadDraft, type WrittenStep } from "../../shared/writer/keptAnswers.ts";
import { UnreadableShow } from "../agent/landing.ts";
import { storeReader } from "../store/applier.ts";
import { episodeNumbered } from "../store/commands/landEpisode.ts";
import { requireShow } from "../store/commands/lookUps.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { inWords } from "./inWords.ts";
import { type Presses, priceWithin } from "./presses.ts";

/** Has the show written, or lands an answer that its folder kept. */

/** By how much today's price may pass the one on the button. */
const SLACK_USD = 0.005;

/** Whether the step was written. Fails, in the creator's words, where an episode that doesn't read may be it. */
function isWritten(store: ProjectStore, step: WrittenStep): boolean {
  const state = storeReader(store);
  return inWords(() =>
    step.what === "show"
      ? requireShow(state).plan.length > 0
      : episodeNumbered(state, step.n) !== undefined,
  );
}

const refused = (message: string) => ({ ok: false, code: "refused", message }) as const;

type WritingDeps = Pick<
  ShowHandlerDeps,
  "store" | "applier" | "quoteWriting" | "run" | "landKept" | "writing" | "version"
>;

export function createWriting(deps: WritingDeps, { press, writingIn }: Presses) {
  const { applier } = deps;

  /** What is there already would be paid for again, and lose the creator's work on it. */
  function refuseWritten(store: ProjectStore, ask: WriteAsk): void {
    if (ask.what !== "show" && ask.what !== "episode") return;
    if (!isWritten(store, ask)) return;
    throw new Error(
      ask.what === "show" ? tm("show.planWritten") : tm("show.episodeWritten", { n: ask.n }),
    );
  }

  return {
    write(ask: WriteAsk, shownUsd: number, basis: string): Promise<HandlerResult<LandedRun>> {
      const task = writingTask(ask);
      return press(task, async (store) => {
        const quote = await deps.quoteWriting(task);
        const usd = priceWithin(quote.usd, shownUsd, shownUsd + SLACK_USD);
        if (basis !== quote.basis) throw new Error(tm("errors.crewChanged"));
        // A show that does not read would not take the answer.
        inWords(() => requireShow(storeReader(store)));
        refuseWritten(store, ask);
        applier.stillWrites(store);
        return deps.run({ task, modelKey: quote.model, usd, basis });
      });
    },

    rereadDraft({ draftId, ...wanted }: RereadAsk): HandlerResult<LandedRun> {
      const store = deps.store();
      const { root } = store;
      const { file, drafts } = store.state();
      const draft = drafts.find(({ id }) => id === draftId);
      if (!draft || !file.show || !mayRereadDraft(draft, wanted)) {
        return refused(tm("show.keptGone"));
      }
      const unreadable = {
        ok: false,
        code: "unreadable",
        message: tm("show.keptUnreadable"),
      } as const;
      if (!mayRereadDraft(draft, wanted, deps.version)) return unreadable;
      if (wanted.what !== "rewrite" && isWritten(store, wanted)) {
        return refused(tm("show.keptMoved"));
      }
      if (deps.writing(root) || writingIn(root)) return refused(tm("show.keptWait"));
      applier.stillWrites(store);
      try {
        const ask = wanted.what === "rewrite" ? { ...wanted, note: draft.asked ?? "" } : wanted;
        const inverse = deps.landKept(store, draft, writingTask(ask));
        return { ok: true, runId: draftId, inverse };
      } catch (error) {
        if (error instanceof UnreadableShow) return unreadable;
        throw error;
      }
    },
  };
}
