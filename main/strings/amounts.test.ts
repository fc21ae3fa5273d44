/*
 * Pins how the main process words dollar amounts: plain, spent and held figures side by side in
 * English, then plain ones in French.
 */
import { afterEach, expect, test } from "vitest";
import { amountText, heldText, spentText } from "./amounts.ts";
import { applyLanguage } from "./lookup.ts";

// The language outlives a test, so it goes back to English after each one; otherwise the French
// test could colour what runs next.
afterEach(() => {
  applyLanguage("en", "en");
});

test.each([
  [Number.NaN, "—", "—", "$0.00"],
  [0, "$0.00", "$0.00", "$0.00"],
  [0.004, "<$0.01", "<$0.01", "$0.01"],
  [0.011, "$0.01", "$0.02", "$0.02"],
  [1234.5, "$1,234.50", "$1,234.50", "$1,234.50"],
])("%d reads as an amount %s, spent %s, held %s", (usd, amount, spent, held) => {
  expect([amountText(usd), spentText(usd), heldText(usd)]).toEqual([amount, spent, held]);
});

test("amounts follow the language of the desk", () => {
  applyLanguage("fr", "en");
  // French puts the sign last, after a no-break space, hence the escapes: a plain space would look
  // the same here and fail.
  expect([amountText(0.004), amountText(12.5)]).toEqual(["<0,01\u00a0$", "12,50\u00a0$"]);
});
