import { EVENTS } from "../../shared/bridge.ts";
import { providerName } from "../../shared/catalog/providers.ts";
import { inWords } from "../../shared/moments.ts";
import { shownUsd } from "../../shared/money.ts";
import type { ProviderId } from "../../shared/records.ts";
import type { BeyondReservation } from "../../shared/writer/events.ts";
import { AppleIntelligenceError } from "../providers/text/apple.ts";
import { reasonOf } from "../store/recordFiles.ts";
import { amountText, count, spentText } from "../strings/amounts.ts";
import { mainLanguage, tm } from "../strings/lookup.ts";
import type { Desk } from "./desk.ts";

/** What the creator is told of a run that failed, or cost more than it could. */

/** The Mac's own model says only by a code why it did not write. */
export function runFailure(desk: Desk, error: unknown, model: string): string {
  if (!(error instanceof AppleIntelligenceError)) return reasonOf(error);
  const { code, facts, message } = error;
  if (code === "unavailable" || code === "quota") void appleAgain(desk);
  switch (code) {
    case "context":
      return tm("errors.apple.context", {
        model,
        prompt: count(facts.promptTokens),
        window: count(facts.contextSize),
      });
    case "quota": {
      const reset = new Date(facts.resetAt ?? "");
      if (Number.isNaN(reset.getTime())) return tm("errors.apple.quota");
      const style = { dateStyle: "medium", timeStyle: "short" } as const;
      return tm("errors.apple.quotaUntil", { time: inWords(reset, mainLanguage(), style) });
    }
    case "failed":
      return tm("errors.apple.failed", { detail: message.replace(/^Apple Intelligence: /, "") });
    default:
      return tm(`errors.apple.${code}`);
  }
}

/** The window shows at once what the Mac can still run. */
async function appleAgain({ connections, send }: Desk): Promise<void> {
  await connections.test("apple");
  send(EVENTS.onProviders, connections.list());
}

/** Why an answer holds nothing: the model came no further than thinking, or would not answer. */
export type WroteNothing = "thoughtOnly" | "refusedToAnswer";

export function wroteNothingWords(why: WroteNothing, model: string, costUsd: number): string {
  if (costUsd === 0) return tm(`errors.${why}Free`, { model });
  const cost =
    shownUsd(costUsd) < 0.01
      ? tm("errors.lessThan", { amount: amountText(0.01) })
      : spentText(costUsd);
  return tm(`errors.${why}`, { model, cost });
}

export interface Unread {
  costUsd: number;
  /** The folder keeps the answer. */
  kept: boolean;
  cappedAtMax: boolean;
  /** Where the reading stopped. */
  field?: string | undefined;
}

export function unreadableWords({ costUsd, kept, cappedAtMax, field }: Unread): string {
  const cost = spentText(costUsd);
  const words = kept
    ? tm(cappedAtMax ? "errors.keptCapped" : "errors.keptUnreadable", { cost })
    : tm(cappedAtMax ? "errors.cappedAtMax" : "errors.unreadable", { cost });
  return field === undefined ? words : `${words} ${tm("errors.unreadableAt", { field })}`;
}

/** What the provider billed above the run's reservation. */
export function beyondReservation(
  costUsd: number | undefined,
  reservedUsd: number,
  provider: ProviderId,
): { beyond?: BeyondReservation } {
  return costUsd !== undefined && costUsd > reservedUsd + 1e-9
    ? { beyond: { costUsd, reservedUsd, provider: providerName(provider) } }
    : {};
}
