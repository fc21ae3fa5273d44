/*
 * Feeds raw failure messages to writerErrorText and checks a telling part of the sentence that
 * comes back. The rows cover refusals told by a status, fixed sentences behind the name of the
 * service, a request that may have been processed, and what is left to the fallback, down to an
 * empty message that stays empty.
 */
import { expect, test } from "vitest";
import { writerErrorText } from "./writer.ts";

// A status counts only right before the first colon, so "$1.29 left: not enough for 402:" is no
// refusal for lack of credit and keeps its own words.
test.each([
  ["OpenRouter 401: User not found.", /^OpenRouter refused the key, and charged nothing/],
  ["OpenRouter 402: This request requires more credits", /^OpenRouter has too little credit/],
  ["BytePlus ModelArk 429: slow down", /^BytePlus ModelArk has too many requests/],
  ["OpenAI 429: You exceeded your current quota, check your billing.", /check your billing\.$/],
  // What else a provider says may be the only hint at what to do.
  ["OpenRouter 403: your words were flagged", /your words were flagged$/],
  ["OpenRouter has $1.29 left: not enough for 402: a film", /^OpenRouter has \$1\.29 left/],
  [
    "OpenRouter: could not reach the service.",
    /^Mivo could not reach OpenRouter: nothing was sent/,
  ],
  ["BytePlus ModelArk: the connection dropped during the answer.", /to BytePlus ModelArk dropped/],
  ["OpenRouter: other requests hold the credit.", /hold your credit at OpenRouter; nothing was/],
  [
    "OpenRouter: a limit that somebody set is reached.",
    /set on your OpenRouter account .* reached/,
  ],
  ["OpenRouter 503: down — the request may have been processed.", /^OpenRouter 503: down — /],
  ["ENOSPC: no space left on device, write", /^The disk is full/],
  ["", /^$/],
])("a run that failed with “%s”", (message, words) => {
  expect(writerErrorText(message)).toMatch(words);
});
