import { expect, test } from "vitest";
import type { Take } from "../../../shared/records.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { pictureFailureWords } from "./pictureFailureWords.ts";

const REFUSED = "OpenRouter 400: Rejected by the safety system: violence";

test.each<[string, Partial<Take>, boolean, RegExp]>([
  [REFUSED, {}, false, /nothing was billed\. Describe it in other words.* again\. .*: violence$/],
  [REFUSED, {}, true, /then draw it again\.$/],
  [REFUSED, { costUsd: 0.4, costSource: "provider" }, false, /^The picture did not come: .*violen/],
  ["Filtered: this infringes a copyright.", {}, false, /someone else’s work/],
  ["OpenRouter 402: no credit", {}, false, /no credit left/],
  ["OpenRouter 400: No such size.", {}, false, /^The picture did not come: .*No such size/],
  ["", {}, false, /^Did not come$/],
])("%s %j, account hidden: %s", (error, members, hideAccount, words) => {
  const failed = take({ kind: "image", status: "failed", error, ...members });
  expect(pictureFailureWords(failed, hideAccount)).toMatch(words);
});
