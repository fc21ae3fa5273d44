/*
 * Checks a take's price and its wording on the same input. Each table row lays its changes over
 * one base request, then hands the result to takeUsd and, through takeFacts, to detailOf. The
 * other tests compare whole sentences: singular against plural, and the two budget refusals.
 */
import { expect, test } from "vitest";
import { declaredModel, seedance, seedream } from "./fixtures.ts";
import { type PricedRequest, takeUsd } from "./takePrice.ts";
import { BLOCKS, detailOf, LEAVING, takeFacts } from "./takeSentences.ts";

const request: PricedRequest = { prompt: "x".repeat(42), params: {}, references: [] };
/**
 * Narrowed to the literal role here, since the `as const` on the table does not reach into a
 * variable declared earlier.
 */
const reference = { role: "reference" } as const;
const line = declaredModel("elevenlabs:eleven_v3");
const revoicing = declaredModel("elevenlabs:eleven_multilingual_sts_v2");
const clip = { durationSec: 5, resolution: "720p" };

test.each([
  [seedance, { params: { ...clip, audio: true } }, 1.1652, "5 s · 720p · with sound"],
  // A recording to speak is no picture, and a frame sets the shape.
  [
    seedance,
    { params: clip, references: [{ role: "first_frame" }, { role: "audio" }] },
    1.2008,
    "5 s · 720p · silent",
  ],
  [seedream, { references: [reference, reference] }, 0.051, "1 image · 1K · 2 references"],
  [seedream, { references: [reference] }, 0.048, "1 image · 1K · 1 reference"],
  [line, {}, 0.0034, "42 characters"],
  [revoicing, { params: { durationSec: 7 }, links: { role: "revoice" } }, 0.0351, "42 characters"],
  [revoicing, { links: { role: "revoice" } }, null, "42 characters"],
] as const)("%#: what a take costs and what its line says", (model, more, usd, detail) => {
  // The spread is shallow, so a row's `params` replaces the empty one whole.
  const asked = { ...request, ...more };
  // toBe allows no tolerance, so the price must match to the last digit. Without `durationSec` a
  // revoicing counts as 0 seconds, and its price is null.
  expect(takeUsd(model, asked)).toBe(usd);
  expect(detailOf(takeFacts(model, asked))).toBe(detail);
});

test("numbers in sentences agree with their nouns", () => {
  expect(LEAVING.pictures(1, "Runware").line).toBe("1 reference image → Runware");
  expect(BLOCKS.declaredPerson(1).blocked).toBe(
    "1 reference image declared a real person's photo: it stays on this machine, for every model.",
  );
  expect(BLOCKS.declaredPerson(2).blocked).toBe(
    "2 reference images declared a real person's photo: they stay on this machine, for every model.",
  );
  expect(BLOCKS.likenessUnanswered(["a.png", "b.png"]).blocked).toBe(
    "Answer “Is this a real person?” for 2 reference images first: it is not sent until you do.",
  );
});

test("a take that would pass the budget is told apart from a budget already passed", () => {
  // Rounding to the nearest cent would print 0.013 as $0.01, so the estimate is rounded up.
  expect(BLOCKS.overBudget(9.99, 10, 0.013).blocked).toBe(
    "This take (up to $0.02) would pass the $10.00 budget: $9.99 spent so far. Raise it on the Channel page.",
  );
  // 10.5 is already above 10, so the estimate is left out of the sentence.
  expect(BLOCKS.overBudget(10.5, 10, 0.013).blocked).toBe(
    "Over the project budget: $10.50 of $10.00 used. Raise it on the Channel page.",
  );
});
