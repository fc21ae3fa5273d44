/*
 * Checks how amounts are written in each of the forms of money.ts, how they follow the window's
 * language, and what is left of a total without its held part.
 */
import { afterEach, expect, it, test } from "vitest";
import { applyWindowLanguage } from "../app/words.ts";
import {
  formatNumber,
  formatPriceUsd,
  formatUsd,
  formatUsdUp,
  formatUsdWhole,
  spentAfterHeld,
} from "./money.ts";

// The language outlasts a test, so the French one would otherwise change what later tests read.
afterEach(() => applyWindowLanguage("en"));

// 5 + 1e-12 lies within 1e-9 of a whole dollar and loses its cents as a limit; 0.004 doesn't, and
// reads "$0.00" there.
test.each([
  [undefined, "—", "—", "—", "—"],
  [Number.NaN, "—", "—", "—", "—"],
  [0, "$0.00", "$0", "$0.00", "$0.00"],
  [0.004, "<$0.01", "$0.00", "$0.01", "<$0.01"],
  [0.011, "$0.01", "$0.01", "$0.02", "$0.02"],
  [0.015, "$0.02", "$0.02", "$0.02", "$0.02"],
  [0.1, "$0.10", "$0.10", "$0.10", "$0.10"],
  [5 + 1e-12, "$5.00", "$5", "$5.00", "$5.00"],
  [1234.5, "$1,234.50", "$1,234.50", "$1,234.50", "$1,234.50"],
  [-1, "-$1.00", "-$1", "$0.00", "$0.00"],
])("%d reads %s, as a limit %s, rounded up %s, as a price %s", (usd, plain, whole, up, price) => {
  expect([formatUsd(usd), formatUsdWhole(usd), formatUsdUp(usd), formatPriceUsd(usd)]).toEqual([
    plain,
    whole,
    up,
    price,
  ]);
});

it("never shows a cost as nothing, also in whole dollars", () => {
  expect([formatUsd(12.6, 0), formatUsd(0.004, 0)]).toEqual(["$13", "<$0.01"]);
});

it("follows the window's language", async () => {
  await applyWindowLanguage("fr");
  expect([formatUsd(1234.5), formatNumber(2.54, 1)]).toEqual(["1\u202f234,50\u00a0$", "2,5"]);
});

// What is left of 0.30004 is far below a cent and counts as 0, while 0.004 stays. More held than
// the total gives 0, not a negative amount.
test.each([
  [{ totalUsd: 1.5, heldUsd: 0.3 }, 1.2],
  [{ totalUsd: 0.30004, heldUsd: 0.3 }, 0],
  [{ totalUsd: 0.304, heldUsd: 0.3 }, 0.004],
  [{ totalUsd: 0.1, heldUsd: 0.3 }, 0],
])("of %j, %d is spent", (spend, spent) => {
  expect(spentAfterHeld(spend)).toBe(spent);
});
