/*
 * Checks the sentences that a creator reads when a run fails or yields only thinking. Each Apple
 * error goes through `runFailure` on a fresh desk, and `wroteNothingWords` is called directly with
 * its cost.
 */
import { expect, test } from "vitest";
import { type AppleErrorFacts, AppleIntelligenceError } from "../providers/text/apple.ts";
import { runFailure, wroteNothingWords } from "./runFailure.ts";
import { openWritersDesk } from "./writer.fixture.ts";

// "tomorrow" parses to an invalid date, so the quota message names no time; missing token counts
// show as "?".
test.each<[ConstructorParameters<typeof AppleIntelligenceError>[0], AppleErrorFacts, string]>([
  ["context", { promptTokens: 5000, contextSize: 4096 }, "takes 5,000 of the 4,096 tokens"],
  ["context", {}, "takes ? of the ? tokens"],
  ["quota", { resetAt: "2026-03-02T00:30:00Z" }, "used up until Mar"],
  ["quota", { resetAt: "tomorrow" }, "requests are used up."],
  ["failed", {}, "could not answer: tired. Nothing"],
  ["busy", {}, "is answering another request"],
])("the Mac's own model says why it did not write: %s %o", async (code, facts, words) => {
  const { desk, told } = await openWritersDesk();
  const failure = new AppleIntelligenceError(code, "tired", facts);
  expect(runFailure(desk, failure, "Apple")).toContain(words);
  // Only the quota row retests the connection, in a promise that `runFailure` doesn't await, hence
  // the poll.
  const again = code === "quota" ? ["pb:providers"] : [];
  await expect.poll(() => told).toEqual(again);
});

test("what only thinking cost is told to the cent", () => {
  expect(wroteNothingWords("thoughtOnly", "Opus", 0)).toContain("It cost nothing.");
  expect(wroteNothingWords("thoughtOnly", "Opus", 0.004)).toContain(
    "This attempt cost less than $0.01;",
  );
  // Amounts round up: 0.121 is told as $0.13.
  expect(wroteNothingWords("thoughtOnly", "Opus", 0.121)).toContain("This attempt cost $0.13;");
});
