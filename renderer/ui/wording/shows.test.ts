/*
 * Checks the words for a show's title and for a length, the titles in French so that a translated
 * one stands out.
 */
import { afterEach, expect, test } from "vitest";
import { applyWindowLanguage } from "../../app/words.ts";
import { lengthWords, showTitleText } from "./shows.ts";

// The language outlasts a test, and the lengths below are expected in English.
afterEach(() => applyWindowLanguage("en"));

const plan = [{ n: 1, title: "", summary: "" }];

test.each([
  [{ title: " Last Boat Home ", plan: [] }, "Last Boat Home"],
  [{ title: "Untitled", plan: [] }, "Sans titre"],
  [{ title: "Untitled", plan }, "Untitled"],
  [{ title: " ", plan }, "Sans titre"],
])("in French %j is called %s", async (show, title) => {
  await applyWindowLanguage("fr");
  expect(showTitleText(show)).toBe(title);
});

// 119.4 rounds to 119 and stays in seconds; 119.6 rounds to 120, where minutes begin.
test.each([
  [119.4, "119\u00a0s"],
  [119.6, "2\u00a0min"],
  [150, "2\u00a0min 30\u00a0s"],
  [-1, "0\u00a0s"],
])("%d seconds are %s", (seconds, words) => {
  expect(lengthWords(seconds)).toBe(words);
});
