import { ceilRate, perMillion } from "../money.ts";
import type { TokenCounts } from "../records.ts";
import { utf8Length } from "../values.ts";
import type { TextRates } from "./types.ts";

/** What one run of a writer costs: at worst before it is sent, and as counted once it has ended. */

export interface RunRates {
  in: number;
  out: number;
  request: number;
}

/** The rates that a prompt of that size meets, all of it billed at the dearest: fresh, cached or written to the cache. */
export function ratesFor(rates: TextRates, promptTokens: number): RunRates {
  const reached = (rates.priceTiers ?? []).filter(({ fromTokens }) => fromTokens <= promptTokens);
  const dearest = [rates.priceIn, rates.priceCached ?? 0, ...reached.map((tier) => tier.priceIn)];
  return {
    in: ceilRate(Math.max(...dearest)),
    out: ceilRate(Math.max(rates.priceOut, ...reached.map((tier) => tier.priceOut))),
    request: rates.priceRequest ?? 0,
  };
}

function usdOf(rates: TextRates, input: number, output: number): number {
  const run = ratesFor(rates, input);
  return input * run.in + output * run.out + run.request;
}

/** The worst case: every answer token that the run allows. */
export const textCeiling = (rates: TextRates, promptTokens: number, mostOutput: number): number =>
  usdOf(rates, promptTokens, mostOutput);

/** A run whose provider did not count its tokens costs the worst case. */
export const runCost = (
  tokens: Partial<TokenCounts> | undefined,
  rates: TextRates,
  worstUsd: number,
): number =>
  typeof tokens?.input === "number" && typeof tokens.output === "number"
    ? usdOf(rates, tokens.input, tokens.output)
    : worstUsd;

/** The most that OpenRouter may let a provider charge: what the run's reservation counted with. */
export function routeCap(
  rates: TextRates,
  promptTokens: number,
): { prompt: number; completion: number; request?: number } {
  const run = ratesFor(rates, promptTokens);
  return {
    prompt: perMillion(run.in),
    completion: perMillion(run.out),
    ...(run.request > 0 && { request: run.request }),
  };
}

export interface PromptMessage {
  content: string | readonly ({ type: "text"; text: string } | { type: "image" })[];
}

const PICTURE_TOKENS = 1600;
const MESSAGE_TOKENS = 16;
const PROMPT_TOKENS = 32;

function promptTokens(
  messages: readonly PromptMessage[],
  tokensOf: (text: string) => number,
): number {
  const counts = messages.flatMap(({ content }) => [
    MESSAGE_TOKENS,
    ...(typeof content === "string"
      ? [tokensOf(content)]
      : content.map((part) => (part.type === "image" ? PICTURE_TOKENS : tokensOf(part.text)))),
  ]);
  return counts.reduce((sum, count) => sum + count, PROMPT_TOKENS);
}

/** No tokenizer makes more tokens than bytes: the count that money rests on. */
export const promptTokenBound = (messages: readonly PromptMessage[]): number =>
  promptTokens(messages, utf8Length);

const textTokenGuess = (text: string): number => Math.ceil(text.length / 3);

/** The likely count, to ask whether a model's context holds the prompt. */
export const promptTokenGuess = (messages: readonly PromptMessage[]): number =>
  promptTokens(messages, textTokenGuess);
