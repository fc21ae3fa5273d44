/*
 * Holds the sentences for a short balance and for a refused batch against the words that a creator
 * reads. Each case starts from one short balance and changes a few members, so a row shows just
 * what makes its sentence differ. Most expectations are parts of a sentence, and the last test
 * compares a whole one to prove that a hidden balance leaves no amount of the account in it.
 */
import { expect, test } from "vitest";
import { BLOCKS } from "../../../shared/catalog/takeSentences.ts";
import type { BatchRefusal } from "../../runner/admission.ts";
import type { ShortBalance } from "../../runner/purses.ts";
import type { MissingReferences } from "../../store/missingReferences.ts";
import { clockTime } from "../../strings/amounts.ts";
import { balanceWords, batchWords } from "./words.ts";

/**
 * The estimate of 0.601 shows that prices go up to the next cent: it is told as $0.61, where plain
 * rounding would give $0.60.
 */
const short: ShortBalance = {
  code: "balance_short",
  provider: "OpenRouter",
  left: 0.5,
  held: 0,
  estimate: 0.601,
  complete: true,
  readAt: "2026-01-01T12:00:00.000Z",
};
const held = { held: 0.2 };
const ofAccount = { complete: false, missing: "key" } as const;
const ofKey = { complete: false, missing: "balance" } as const;

/**
 * Puts a fixed word where the clock time stands, so the expected sentences do not depend on how
 * that time is written.
 */
const timeless = (words: string): string => words.replace(clockTime(short.readAt), "noon");

test.each<[Partial<ShortBalance>, boolean, string]>([
  [{}, false, "OpenRouter has $0.50 left (read at noon): not enough for this (up to $0.61)."],
  [
    { left: 0.004, estimate: 0.004 },
    false,
    "OpenRouter has <$0.01 left (read at noon): not enough for this (up to $0.01).",
  ],
  [held, false, "OpenRouter had $0.50 at noon, and this Mac has used or holds $0.20 of it since"],
  [
    ofAccount,
    false,
    "OpenRouter has at most $0.50 left (read at noon; Mivo could not read your key’s limit)",
  ],
  [{ ...ofKey, ...held }, false, "Your OpenRouter key could spend at most $0.50 more at noon"],
  [held, true, "What is left on OpenRouter is not enough for this (up to $0.61)."],
  [ofKey, true, "Your OpenRouter key cannot spend enough more for this (up to $0.61)."],
])("a balance that is short, %o, hidden: %s", (members, hidden, words) => {
  expect(timeless(balanceWords({ ...short, ...members }, hidden))).toContain(words);
});

/**
 * Three takes here against a batch size of 4 below: the sentence must count the takes of the
 * reason, not those of the batch.
 */
const balance = (members: Partial<ShortBalance>): BatchRefusal => ({
  code: "balance",
  reason: { ...short, estimate: 0.36, takes: 3, ...members },
});
/**
 * `spent` picks the sentence only. The amount that is shown comes from the batch, so 5.1 against a
 * budget of 5 gives the "Over your budget" form, yet with $4.90 in it.
 */
const budget = (spent: number): BatchRefusal => ({
  code: "budget",
  reason: { code: "over_budget", spent, budget: 5, estimate: 0.451, takes: 4 },
});
/**
 * The blocked text is what remains when a reason is absent or has no words of its own; the rows
 * with a reason expect that text to give way.
 */
const take = (quote: Partial<Extract<BatchRefusal, { code: "take" }>>): BatchRefusal => ({
  code: "take",
  index: 0,
  model: "Seedream",
  blocked: "It can't.",
  ...quote,
});
/**
 * The sentence counts the two paths that are gone, not the total of three.
 */
const missing: MissingReferences = {
  code: "missing_reference",
  paths: ["a", "b"],
  positions: [1, 2],
  total: 3,
};

test.each<[BatchRefusal, string]>([
  [balance(held), "$0.20 of it since: not enough for these 3 takes (up to $0.36)."],
  // A batch knows no key's limit of its own.
  [balance(ofKey), "OpenRouter can pay at most $0.50 (read at noon; Mivo could not read all"],
  [budget(4.9), "These 4 takes (up to $0.46) would pass your $5.00 budget: $4.90 spent so far."],
  [budget(5.1), "Over your budget: $4.90 of $5.00 used."],
  [{ code: "price", index: 1, model: "Seedream", usd: 0.04 }, "Seedream is now up to $0.04,"],
  [{ code: "ask", ask: { provider: "BytePlus", why: "postpaid" } }, "BytePlus bills after use."],
  [take({}), "Seedream cannot go as asked. It can't."],
  [take({ reason: short }), "as asked. OpenRouter has $0.50 left"],
  [take({ reason: missing }), "as asked. 2 references are no longer in the folder"],
  [
    take(BLOCKS.unreadableCast(["a.json", "b.json"])),
    "2 files that protect real people cannot be read (a.json, b.json)",
  ],
  [take(BLOCKS.realPerson("Ada, Tom")), "Ada, Tom: a real person’s photos stay on this Mac."],
  [take(BLOCKS.declaredPerson(1)), "You declared this reference a real person’s photo"],
  [take(BLOCKS.likenessUnanswered(["a"])), "Answer “Is this a real person?” for this reference"],
])("a batch is refused in words: %o", (refusal, words) => {
  const batch = { size: 4, spent: 4.9, hidden: false };
  expect(timeless(batchWords(refusal, batch))).toContain(words);
});

test("a batch's refusal keeps hidden amounts to itself", () => {
  const batch = { size: 3, spent: 0, hidden: true };
  expect(batchWords(balance(held), batch)).toBe(
    "What is left on OpenRouter is not enough for these 3 takes (up to $0.36). Nothing was sent: add credit, or make fewer at a time.",
  );
  // The setting has to reach a reason that sits inside a refused take too, not just a refusal over
  // the balance itself.
  expect(batchWords(take({ reason: short }), batch)).not.toContain("$0.50");
});
