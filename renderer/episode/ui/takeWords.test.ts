/*
 * Checks the words for a clip that is not being checked, and the quotation marks around a line.
 * Both functions are called directly, without a page, and their results are compared with the
 * English texts.
 */
import { expect, test } from "vitest";
import { PAUSED } from "../../../shared/takes/phase.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { pausedWhy, quotedLine } from "./takeWords.ts";

// The last two rows expect nothing: "elsewhere" is a pause without words of its own in
// `pausedWhy`, and "in_progress" is no pause. The patterns fix only how a text begins, so its
// ending may change freely.
test.each([
  [PAUSED.keyRefused, /^OpenRouter refused the key\. Check it in Settings/],
  [PAUSED.noCredit, /^Your OpenRouter account has no credit left, or a bill to pay/],
  [PAUSED.noKey, /^Connect OpenRouter again/],
  [PAUSED.offline, /^OpenRouter can’t be reached/],
  [PAUSED.notDownloaded, /^The clip is made/],
  [PAUSED.elsewhere, undefined],
  ["in_progress", undefined],
])("a clip that is %j says why it is not checked", (phase, words) => {
  // One moment serves for both the sending and the question, so the clip's age is zero and cannot
  // influence its phase.
  const now = Date.now();
  const remote = { id: "job", submittedAt: new Date(now).toISOString() };
  const why = pausedWhy(take({ kind: "video", status: "running", phase, remote }), now);
  if (words) expect(why).toMatch(words);
  else expect(why).toBeUndefined();
});

// A line is left alone only if it both begins and ends with a mark. The third begins with one but
// ends in a full stop, so it gets a pair around it and starts with two.
test.each([
  ["You kept it.", "“You kept it.”"],
  ["« Sit », she said, « down. »", "« Sit », she said, « down. »"],
  ["“Sit”, she said.", "““Sit”, she said.”"],
])("the line %j is quoted once", (line, quoted) => {
  expect(quotedLine(line)).toBe(quoted);
});
