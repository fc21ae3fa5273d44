/*
 * Offers a quote and a run for each of the two checks. A quote goes through `priceOf`, which turns
 * a failure into a null price with a reason. A run goes through `check`, which holds the folder,
 * prepares with pictures, asks for the price anew and compares it with the one shown before
 * anything is sent. The caller is expected to quote first and pass that amount back as `shownUsd`.
 */
import { WATCH_MODEL } from "../../shared/crews/crews.ts";
import type { HandlerResult, LandedRun } from "../../shared/handlerResult.ts";
import { upToCents } from "../../shared/money.ts";
import type { AgentTask } from "../../shared/task.ts";
import type { WriterQuote } from "../../shared/writer/asks.ts";
import { UnreadableShow } from "../agent/landing.ts";
import { assertWatchSafe } from "../agent/likenessGuard.ts";
import type { PreparedCheck } from "../agent/types.ts";
import { newId, reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { type Presses, priceWithin } from "./presses.ts";
import { productionOf } from "./productionOf.ts";

/** Has the model that watches look at an episode, or at the show's designs. */

/** Makes ready what a check sends. A price needs no pictures: they are extracted only for a run. */
export interface CheckMaker {
  prepareWatch(store: ProjectStore, productionId: string, extract: boolean): Promise<PreparedCheck>;
  prepareOriginality(store: ProjectStore, extract: boolean): Promise<PreparedCheck>;
}

type CheckTask = Extract<AgentTask, { task: "watch" | "originality" }>;
type CheckDeps = Pick<
  ShowHandlerDeps,
  "store" | "applier" | "quote" | "modelLabel" | "isGone" | "run" | "hold" | "unhold"
>;

export function createChecks(
  deps: CheckDeps,
  { press }: Presses,
  { prepareWatch, prepareOriginality }: CheckMaker,
) {
  const { applier } = deps;

  /** The folder stays this desk's for as long as the check goes on. */
  const check = (
    task: CheckTask,
    shownUsd: number,
    prepare: (store: ProjectStore) => Promise<PreparedCheck>,
  ): Promise<HandlerResult<LandedRun>> =>
    press(task, async (store) => {
      // The same root and job go to `hold` and `unhold`, so this check gives up its own hold and
      // not that of another job.
      const job = newId(task.task);
      deps.hold(store.root, job);
      try {
        const prepared = await prepare(store);
        const ask = { task, modelKey: WATCH_MODEL, prepared };
        // The run is given this amount and not the fresh quote, so its limit stays tied to what
        // the creator was shown. The tiny addition in the comparison keeps a floating-point
        // remainder from refusing an equal price.
        const shown = upToCents(shownUsd);
        const usd = await deps.quote(ask);
        // A show that was left meanwhile has no price.
        applier.stillWrites(store);
        priceWithin(usd, shownUsd, shown + 1e-12);
        // Needs the finished preparation, and must come before `run`: when it throws, nothing is
        // sent.
        assertWatchSafe(store, prepared);
        // The `await` matters. Without it `finally` would let go of the folder as soon as the run
        // had started.
        return await deps.run({ ...ask, usd: shown });
      } finally {
        deps.unhold(store.root, job);
      }
    });

  /** No price where the check could not run. */
  async function priceOf(
    task: CheckTask,
    prepare: () => Promise<PreparedCheck>,
  ): Promise<WriterQuote> {
    const about = { model: WATCH_MODEL, modelLabel: deps.modelLabel(WATCH_MODEL) };
    try {
      const ask = { task, modelKey: WATCH_MODEL, prepared: await prepare() };
      const usd = await deps.quote(ask);
      // A null price gets this reason only if the model is gone. In other cases `why` is left out
      // and the price is simply null.
      const isGone = usd === null && deps.isGone(WATCH_MODEL);
      const why = isGone && tm("show.watcherGone", { model: about.modelLabel });
      return { usd, ...(why && { why }), ...about };
    } catch (error) {
      // Preparation, the lookup of the store and the quote all end here when they throw, so a
      // quote is answered with a reason instead of a rejection.
      return { usd: null, why: reasonOf(error), ...about };
    }
  }

  return {
    quoteWatch: (productionId: string) =>
      priceOf({ task: "watch", productionId }, () =>
        prepareWatch(deps.store(), productionId, false),
      ),
    quoteOriginality: () =>
      priceOf({ task: "originality" }, () => prepareOriginality(deps.store(), false)),
    watchEpisode: (productionId: string, shownUsd: number) =>
      check({ task: "watch", productionId }, shownUsd, (store) => {
        // Called for its check of the id, as the result isn't used. It comes before the pictures
        // are extracted, so that work isn't begun for an episode that can't be found.
        productionOf(store, productionId);
        applier.stillWrites(store);
        return prepareWatch(store, productionId, true);
      }),
    checkOriginality: (shownUsd: number) =>
      check({ task: "originality" }, shownUsd, (store) => {
        if (!store.file().show) throw new UnreadableShow();
        // Asked here before the pictures are extracted, and again in `check` after the waiting,
        // since the show can be left in between.
        applier.stillWrites(store);
        return prepareOriginality(store, true);
      }),
  };
}
