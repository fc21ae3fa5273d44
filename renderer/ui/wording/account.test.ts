/*
 * Checks what hideAccountWords replaces while account details are hidden and what it lets through.
 * A quoted answer gives way to a sentence that names the provider, a balance to one that names
 * nobody, and Mivo's own sentences stay as they are.
 */
import { describe, expect, test } from "vitest";
import { hideAccountWords } from "./account.ts";

const ANSWER_HIDDEN = (provider: string) =>
  `${provider}’s answer is hidden with your account details.`;
const BALANCE_HIDDEN =
  "Your account or key has too little left for this (details hidden). Nothing was sent.";

describe("with account details hidden", () => {
  // Mivo's own words count only where they are the whole answer: with “Key sk-1” behind them, the
  // sentence is hidden.
  test.each([
    ["OpenRouter 402: insufficient credits", ANSWER_HIDDEN("OpenRouter")],
    ["OpenRouter refused this request (403): user_7 is flagged", ANSWER_HIDDEN("OpenRouter")],
    ["BytePlus ModelArk 400: key ark-1\nof project 7", ANSWER_HIDDEN("BytePlus ModelArk")],
    ["Ollama (local): no such model", ANSWER_HIDDEN("Ollama (local)")],
    ["OpenRouter: could not reach the service. Key sk-1", ANSWER_HIDDEN("OpenRouter")],
    ["OpenRouter has $3.20 left (read at 14:05): not enough for this.", BALANCE_HIDDEN],
    [
      "Il reste 3,20 $ sur votre compte OpenRouter (lu à 14:05) : ce n’est pas assez pour cette demande.",
      BALANCE_HIDDEN,
    ],
  ])("“%s” is not shown", (text, words) => {
    expect(hideAccountWords(text, true)).toBe(words);
    expect(hideAccountWords(text, false)).toBe(text);
  });

  // “Not enough for” alone is no balance: a time such as 14:05 has to stand in the text too.
  test.each([
    "OpenRouter: could not reach the service.",
    "Runware: the media answer was cut off.",
    "BytePlus ModelArk: the answer was lost after sending. The request may have been billed; check your BytePlus ModelArk account before trying again.",
    "There is not enough for two.",
    "Unknown take.",
  ])("“%s” tells nothing of the account", (text) => {
    expect(hideAccountWords(text, true)).toBe(text);
  });
});
