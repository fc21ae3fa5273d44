import { useEffect, useEffectEvent, useState } from "react";
import type { CreateShowInput } from "../../../shared/show/startShow.ts";
import type { WritingQuote } from "../../../shared/writer/asks.ts";
import type { WrittenStep } from "../../../shared/writer/keptAnswers.ts";
import type { PricedStep } from "./writerRun.ts";

/** What writer steps may cost at most, before they are sent. */

export interface WriteQuote {
  /** Of all steps. Nothing while it is being read; null when one of them has no price. */
  usd: number | null | undefined;
  /** To be sent at the prices that are shown; none while there are none. */
  priced: readonly PricedStep[] | undefined;
  /** The writer of the first step. */
  modelLabel: string | undefined;
  /** Why one of them has no price, where main knows. */
  why: string | undefined;
  /** Reads the price anew. */
  again(): void;
}

interface QuoteAsk {
  /** None: nothing is asked. */
  steps: readonly WrittenStep[] | undefined;
  /** The show that would be made, where there is none yet. */
  draft?: CreateShowInput;
  /** Which writer and crew it would be written with. A price for others is not shown. */
  basis: string;
  /** What else the price rests on. The shown one stays until the new one is there. */
  rests: unknown;
}

export function useWriteQuote({ steps, draft, basis, rests }: QuoteAsk): WriteQuote | undefined {
  const [round, setRound] = useState(0);
  const [read, setRead] = useState<{ of: string; answers: WritingQuote[] | null }>();
  const wanted = steps && JSON.stringify([steps, basis, round]);

  const ask = useEffectEvent(async () => {
    if (!steps || !wanted) return;
    const asked = steps.map((step) => mivo.quoteWrite(step, draft));
    const answers = await Promise.all(asked).catch(() => null);
    setRead({ of: wanted, answers });
  });
  const [askInTurn] = useState(() => oneAtATime(() => ask()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them asks for another price.
  useEffect(() => askInTurn(), [wanted, rests]);

  if (!steps) return undefined;
  const answers = read?.of === wanted ? read?.answers : undefined;
  return {
    ...priceOf(steps, answers),
    modelLabel: answers?.[0]?.modelLabel,
    why: answers?.find(({ why }) => why)?.why,
    again: () => setRound(round + 1),
  };
}

function priceOf(
  steps: readonly WrittenStep[],
  answers: readonly WritingQuote[] | null | undefined,
): Pick<WriteQuote, "usd" | "priced"> {
  if (!answers) return { usd: answers, priced: undefined };
  const priced = steps.flatMap((step, place) => {
    const { usd = null, basis } = answers[place] ?? {};
    return usd === null ? [] : { step, usd, basis };
  });
  return priced.length < steps.length
    ? { usd: null, priced: undefined }
    : { usd: priced.reduce((sum, { usd }) => sum + usd, 0), priced };
}

/**
 * Runs one after the other: what is asked for meanwhile runs once, at the end. So the last answer is the newest, and
 * there is one however fast the asking.
 */
export function oneAtATime(run: () => Promise<void>): () => void {
  let isRunning = false;
  let isAsked = false;

  async function runAll(): Promise<void> {
    isRunning = true;
    while (isAsked) {
      isAsked = false;
      await run();
    }
    isRunning = false;
  }
  return () => {
    isAsked = true;
    if (!isRunning) void runAll();
  };
}
