import { round } from "../money.ts";
import type { ProviderId, Take } from "../records.ts";
import { costOrEstimate, isOnItsWay, takeMoney } from "./money.ts";

/** What an ended take cost or may have cost, as its card says. */
function endedUsd(take: Take): number {
  const money = takeMoney(take);
  return money.code === "not_billed" ? 0 : money.usd;
}

const positive = (usd: number): number => (Number.isFinite(usd) && usd > 0 ? usd : 0);

/** Whether a take ended after a balance was read. */
export const endedAfter = (take: Take, readAt: number): boolean =>
  Date.parse(take.finishedAt ?? take.createdAt) > readAt;

/**
 * What a prepaid provider's balance, read at `since`, does not show yet: takes on their way, and those that
 * ended after it was read. Several copies of a take may be given; the last one counts.
 */
export function heldOn(
  provider: ProviderId,
  takes: readonly Take[],
  since: string | undefined,
): number {
  const readAt = Date.parse(since ?? "");
  const held = new Map<string, number>();
  for (const take of takes) {
    if (take.provider !== provider) continue;
    if (isOnItsWay(take)) held.set(take.id, positive(costOrEstimate(take)));
    else if (endedAfter(take, readAt)) held.set(take.id, positive(endedUsd(take)));
    else held.delete(take.id);
  }
  return round([...held.values()].reduce((sum, usd) => sum + usd, 0));
}
