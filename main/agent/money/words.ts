/*
 * Builds the sentences that tell why a take or a batch was held back, by choosing a key of the
 * string table and filling in its amounts. A batch's refusal is told by its code; a refused take
 * goes through its own reason, and a balance that is short for one take uses the single take's
 * sentence. Some keys are put together from parts, so the table needs an entry for each
 * combination that can arise.
 */
import type { TakeReason } from "../../../shared/catalog/takeSentences.ts";
import { upToCents } from "../../../shared/money.ts";
import type { BatchRefusal, QuoteReason } from "../../runner/admission.ts";
import type { ShortBalance, SpendingAsk } from "../../runner/purses.ts";
import { amountText, clockTime, heldText, spentText } from "../../strings/amounts.ts";
import { tm } from "../../strings/lookup.ts";

/** Why nothing was sent, in the creator's words. `hidden`: the settings hide what the accounts hold. */

const priceText = (usd: number): string => amountText(upToCents(usd));

/**
 * Only the price is rounded up to whole cents, so that "up to" holds: 0.601 becomes $0.61. The
 * other amounts go to their own formatters as they are.
 */
const readingWords = ({ provider, left, held, estimate, readAt }: ShortBalance) => ({
  provider,
  left: amountText(left),
  held: heldText(held),
  price: priceText(estimate),
  time: clockTime(readAt),
});

/**
 * The last part of a key: a sentence speaks of money held since the reading only when there is
 * some.
 */
const heldForm = ({ held }: ShortBalance) => (held > 0 ? "Held" : "");

export function balanceWords(short: ShortBalance, hidden: boolean): string {
  const words = readingWords(short);
  // Only what the key may still spend was read.
  const ofKey = !short.complete && short.missing === "balance";
  // Returns before the longer keys are built. Hidden sentences still tell the price and whether
  // the key or the account falls short.
  if (hidden) {
    return tm(ofKey ? "errors.balanceShortKeyCapHidden" : "errors.balanceShortHidden", words);
  }
  // For a reading that lacks the balance, with 0.2 held, the key is
  // "errors.balanceShortKeyCapHeld"; for a complete one with nothing held it is plain
  // "errors.balanceShort".
  const known = short.complete ? "" : ofKey ? "KeyCap" : "UpTo";
  return tm(`errors.balanceShort${known}${heldForm(short)}`, words);
}

export const spendingFirst = ({ provider, why }: SpendingAsk): string =>
  tm(why === "incomplete" ? "errors.spendingFirstIncomplete" : "errors.spendingFirst", {
    provider,
  });

/** Undefined for what has nothing to do with real people. */
export function likenessWords(reason: TakeReason): string | undefined {
  switch (reason.code) {
    case "declared_person":
      return tm("errors.declaredPerson", { count: reason.count });
    case "likeness_unanswered":
      return tm("errors.likenessUnanswered", { count: reason.paths.length });
    case "real_person":
      return tm("errors.realPerson", { names: reason.names });
    case "unreadable_cast": {
      const { files } = reason;
      return tm("errors.unreadableLikeness", { count: files.length, files: files.join(", ") });
    }
    // Other codes give undefined, which lets a refused take fall back on its blocked text.
    default:
      return undefined;
  }
}

function reasonWords(reason: QuoteReason, hidden: boolean): string | undefined {
  switch (reason.code) {
    case "balance_short":
      return balanceWords(reason, hidden);
    case "missing_reference":
      return tm("errors.missingReference", { count: reason.paths.length });
    default:
      return likenessWords(reason);
  }
}

export interface RefusedBatch {
  /** How many takes it has. */
  size: number;
  /** The folder's spend as shown. */
  spent: number;
  hidden: boolean;
}

export function batchWords(refusal: BatchRefusal, { size, spent, hidden }: RefusedBatch): string {
  switch (refusal.code) {
    case "take": {
      const { model, blocked, reason } = refusal;
      const why = (reason && reasonWords(reason, hidden)) ?? blocked;
      return tm("errors.batchTake", { model, why });
    }
    case "price":
      return tm("errors.batchPrice", { model: refusal.model, price: amountText(refusal.usd) });
    case "ask":
      return spendingFirst(refusal.ask);
    case "budget": {
      const { reason } = refusal;
      // The spend shown is the caller's, while the reason's own figure decides below which
      // sentence is used, so the two may differ.
      const words = { spent: spentText(spent), budget: amountText(reason.budget) };
      // A spend exactly at the budget is not over it: 5 of 5 still gets the sentence about what
      // these takes would pass.
      return reason.spent > reason.budget
        ? tm("errors.batchOverBudget", words)
        : tm("errors.batchWouldPassBudget", {
            ...words,
            count: size,
            price: priceText(reason.estimate),
          });
    }
    case "balance": {
      const { reason } = refusal;
      if (reason.takes === 1) return balanceWords(reason, hidden);
      const words = { ...readingWords(reason), count: reason.takes };
      // Unlike a single take, a batch has no form for a key's limit; an incomplete reading is told
      // as "at most", whichever part it lacks.
      const known = reason.complete ? "" : "UpTo";
      return hidden
        ? tm("errors.batchBalanceHidden", words)
        : tm(`errors.batchBalance${known}${heldForm(reason)}`, words);
    }
  }
}
