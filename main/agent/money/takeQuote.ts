/*
 * Turns a request into its price and what holds it back, in a fixed order. The runner's estimate
 * comes first, without the budget's block; a missing reference then replaces nearly any other
 * reason; a short balance blocks only what is not blocked yet; the spending question comes last.
 * Folder, catalog and settings are read anew at each call.
 */
import type { TakeEstimate } from "../../../shared/catalog/takeSentences.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import type { Quote } from "../../runner/admission.ts";
import { findModel } from "../../runner/models.ts";
import { balanceShort, spendingAsk } from "../../runner/purses.ts";
import { missingReferences, missingReferencesSentence } from "../../store/missingReferences.ts";
import type { Desk } from "../desk.ts";
import type { Balances } from "./balances.ts";
import { balanceWords } from "./words.ts";

/** What a take would cost now, and all that holds it back: at the press, before anything is sent. */

/** The folder's budget holds back a whole press, not one of its takes. */
function withoutBudget(estimate: TakeEstimate): TakeEstimate {
  if (estimate.reason?.code !== "over_budget") return estimate;
  // Both members are taken out, not set to undefined, so the result has no "blocked" at all and
  // the balance check below still runs for it.
  const { blocked: _, reason: __, ...priced } = estimate;
  return priced;
}

export function createTakeQuote(
  { store, catalog, settings, runner }: Pick<Desk, "store" | "catalog" | "settings" | "runner">,
  { factsOn, readingRefused }: Pick<Balances, "factsOn" | "readingRefused">,
): (request: TakeRequest) => Quote {
  return (request) => {
    const estimate = withoutBudget(runner.estimate(request));
    const open = store();
    // Falsy when no folder is open or the take is a voice; neither has its references looked up.
    const missing =
      open &&
      request.kind !== "voice" &&
      missingReferences(request.references, (path) => open.hasMedia(path));
    if (missing && estimate.reason?.code !== "reference_path") {
      return { ...estimate, blocked: missingReferencesSentence(missing), reason: missing };
    }
    const model = findModel(catalog().get(), request.modelKey);
    if (!model || !open) return estimate;

    const facts = factsOn(model.provider, open.file());
    const short =
      estimate.blocked === undefined ? balanceShort({ ...facts, estimate: estimate.usd }) : null;
    if (short) {
      // Tells the balances which reading this refusal rests on, by its time.
      readingRefused(short.readAt);
      const blocked = balanceWords(short, settings().hideAccount);
      return { ...estimate, blocked, reason: short };
    }
    // Also reached with a blocked estimate, so a quote may carry both a block and a question.
    const ask = spendingAsk(facts);
    return ask ? { ...estimate, ask } : estimate;
  };
}
