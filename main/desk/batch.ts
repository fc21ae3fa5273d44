import type { BatchSlot } from "../../shared/bridge.ts";
import { providerName } from "../../shared/catalog/providers.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { purseOf } from "../../shared/takes/purse.ts";
import { shownSpend } from "../../shared/takes/spend.ts";
import type { Desk } from "../agent/desk.ts";
import { batchWords } from "../agent/money/words.ts";
import { unsentWords } from "../agent/unsent.ts";
import type { Writer } from "../agent/writer.ts";
import { admitBatch, type BatchTake } from "../runner/admission.ts";
import { effectiveBudget } from "../runner/budget.ts";
import type { TakePlace } from "../runner/jobs.ts";
import { findModel } from "../runner/models.ts";
import { codeOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { OpenFolder } from "./openFolder.ts";

/**
 * The takes of one press: all of them are priced and admitted before the first is sent. Nothing here waits, so that
 * no other press counts on the same money.
 */

export interface BatchDeps {
  folder: Pick<OpenFolder, "required" | "push">;
  desk: Pick<Desk, "catalog" | "settings" | "connections" | "applier" | "runner" | "jobs">;
  writer: Pick<Writer, "quote" | "holdsOn" | "episodeCeiling" | "waitsForCheck" | "readingRefused">;
}

/** Fails, in the creator's words, when not all of the takes may go: then none went. */
export type SendBatch = (
  requests: readonly TakeRequest[],
  shown: readonly number[],
) => { slots: BatchSlot[] };

export function createBatch({ folder, desk, writer }: BatchDeps): SendBatch {
  const { catalog, settings, connections, applier, runner, jobs } = desk;

  function checkFirst(requests: readonly TakeRequest[]): void {
    if (requests.some(writer.waitsForCheck)) throw new Error(tm("errors.checkFirst"));
  }

  function priced(request: TakeRequest, shown: number | undefined): BatchTake {
    const { label = request.modelKey, provider = "openrouter" } =
      findModel(catalog().get(), request.modelKey) ?? {};
    const quote = writer.quote(request);
    return { model: label, provider, providerName: providerName(provider), quote, shown };
  }

  function admit(
    store: ProjectStore,
    requests: readonly TakeRequest[],
    shown: readonly number[],
  ): void {
    checkFirst(requests);
    const takes = requests.map((request, i) => priced(request, shown[i]));
    writer.episodeCeiling(
      takes.map(({ quote }, i) => ({
        productionId: requests[i]?.links?.productionId,
        usd: quote.usd,
      })),
    );
    const state = store.state();
    if (runner.lacksRoom(store)) throw new Error(tm("errors.diskFull"));
    const refusal = admitBatch({
      takes,
      spent: state.spend.totalUsd,
      budget: effectiveBudget(state.file.budgetUsd),
      purse: (provider) => purseOf(connections.info(provider)),
      held: writer.holdsOn,
    });
    if (!refusal) return;
    if (refusal.code === "balance") writer.readingRefused(refusal.reason.readAt);
    const { hideAccount: hidden } = settings();
    const spent = shownSpend(state).totalUsd;
    throw new Error(batchWords(refusal, { size: takes.length, spent, hidden }));
  }

  /** What one take fails by holds back none of the others. */
  function send(store: ProjectStore, place: TakePlace, request: TakeRequest): BatchSlot {
    const { modelKey } = request;
    try {
      applier.stillWrites(store);
      checkFirst([request]);
      const take = runner.generate(request);
      jobs.sent(take, place);
      return { modelKey, take };
    } catch (error) {
      return { modelKey, refused: refusedWords(error) };
    }
  }

  return (requests, shown) => {
    const store = folder.required();
    admit(store, requests, shown);
    const place = { root: store.root, folderId: store.file().id };
    const slots = requests.map((request) => send(store, place, request));
    // The window has the takes before its press is answered: until then it could offer them once more.
    folder.push();
    return { slots };
  };
}

/** A record that the system does not let be written keeps its take from being sent. */
const refusedWords = (error: unknown): string =>
  unsentWords(error, (reason) =>
    codeOf(error) === undefined ? reason : tm("errors.reservation", { reason }),
  );
