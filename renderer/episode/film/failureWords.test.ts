/*
 * Passes failed video takes through lastFailure and failureWords and checks a part of the sentence
 * that comes out. Each row holds the error, the fields that differ from a plain failed take, and
 * the words to be found.
 */
import { expect, test } from "vitest";
import type { Take } from "../../../shared/records.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { lastFailure } from "../rules/failure.ts";
import { failureWords } from "./failureWords.ts";

/**
 * With a cost from the provider, a sentence that says nothing was billed would be untrue. The
 * overloaded model is therefore listed twice: without a cost it reads as too busy, with this one
 * it gets the general sentence.
 */
const BILLED = { costUsd: 0.4, costSource: "provider" } as const;

test.each<[string, Partial<Take>, string]>([
  [
    "Filtered: the picture may show a real person.",
    {},
    "turned this picture down (its filter on faces): nothing was billed",
  ],
  [
    "OpenRouter 400: content policy",
    {},
    "turned this clip down (its content rules): nothing was billed",
  ],
  [
    "BytePlus 400: The request failed because the input image may contain real person.",
    {},
    "turned this picture down (its filter on faces): nothing was billed",
  ],
  ["Filtered: this infringes a copyright.", {}, "someone else’s"],
  ["Seedance failed: The video may be related to copyright restrictions.", {}, "someone else’s"],
  ["OpenRouter 429: Too many requests from this IP", {}, "too busy to take this clip"],
  ["Filtered by our safety system.", BILLED, "OpenRouter did not make this take."],
  ["The model is overloaded.", {}, "too busy to take this clip: nothing was billed"],
  ["The model is overloaded.", BILLED, "OpenRouter did not make this take."],
  [
    "BytePlus 403: The model service is unavailable.",
    { errorCode: "modelOff" },
    "not activated on your account",
  ],
  ["OpenRouter 401: User not found.", {}, "it refused the key. Check it in Settings."],
  ["No such size.", {}, "The clip did not come: No such size."],
  ["", {}, "The last take did not come"],
])("%s %j reads %s", (error, members, words) => {
  // The row's members are spread last, so they win over the fields set here.
  const failed = lastFailure([take({ kind: "video", status: "failed", error, ...members })]);
  // The account is not hidden, so an error that is neither refused nor busy is looked up by
  // knownErrorText, and its own words are quoted if that finds nothing.
  const told = failed && failureWords(failed, undefined, false);
  expect(told).toContain(words);
});
