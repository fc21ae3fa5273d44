import { expect, test } from "vitest";
import {
  promptTokenBound,
  promptTokenGuess,
  ratesFor,
  routeCap,
  runCost,
  textCeiling,
} from "./runCost.ts";

const step = { fromTokens: 200_000, priceIn: 0.000006, priceOut: 0.0000225 };
const rates = {
  priceIn: 0.000003,
  priceOut: 0.000015,
  priceCached: 0.00000375,
  priceRequest: 0.01,
  priceTiers: [step],
};

test("a prompt is billed at the dearest rate that it reaches", () => {
  expect(ratesFor(rates, 199_999)).toEqual({ in: 0.00000375, out: 0.000015, request: 0.01 });
  expect(ratesFor(rates, 200_000)).toEqual({ in: 0.000006, out: 0.0000225, request: 0.01 });
});

test("a run costs at most its whole prompt, its longest answer and its request", () => {
  expect(textCeiling(rates, 100_000, 10_000)).toBeCloseTo(0.375 + 0.15 + 0.01, 12);
  expect(runCost({ input: 100_000, output: 2_000 }, rates, 9)).toBeCloseTo(0.375 + 0.03 + 0.01, 12);
  expect(runCost({ input: 100_000 }, rates, 9)).toBe(9);
  expect(runCost(undefined, rates, 9)).toBe(9);
});

test("OpenRouter's cap is what the reservation counted with", () => {
  expect(routeCap(rates, 0)).toEqual({ prompt: 3.75, completion: 15, request: 0.01 });
  expect(routeCap({ priceIn: 0.000003, priceOut: 0.000015 }, 0)).toEqual({
    prompt: 3,
    completion: 15,
  });
});

test("a prompt's tokens: bytes for money, a third of the characters for a guess", () => {
  const content = [{ type: "text", text: "a".repeat(300) }, { type: "image" }] as const;
  expect(promptTokenBound([{ content }])).toBe(1948);
  expect(promptTokenGuess([{ content }])).toBe(1748);
  expect(promptTokenBound([{ content: "é" }, { content: "" }])).toBe(2 + 16 + 16 + 32);
});
