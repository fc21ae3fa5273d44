import { EVENTS } from "../../../shared/bridge.ts";
import type { Take } from "../../../shared/records.ts";
import { isOnItsWay } from "../../../shared/takes/money.ts";
import { PAUSED } from "../../../shared/takes/phase.ts";
import { PREPAID } from "../../../shared/takes/purse.ts";
import type { Desk } from "../desk.ts";
import type { Balances } from "./balances.ts";

/** Tells everybody who follows takes of each record that the runner writes. */

/** Why a take waits until the creator has mended its account. */
const OF_ACCOUNT: readonly unknown[] = [PAUSED.keyRefused, PAUSED.noCredit];

export function createTakeNews(
  desk: Desk,
  { read }: Pick<Balances, "read">,
): (take: Take, root: string) => void {
  /** The takes whose end had their provider's balance read. */
  const ended = new Set<string>();
  /** The takes that wait because their provider refused the key, or the account. */
  const refused = new Set<string>();

  function makePoster({ status, output }: Take, root: string): void {
    if (status !== "succeeded" || !output || desk.store()?.root !== root) return;
    desk.posterOf(root, output.path).catch(() => {
      // The window shows the take without one.
    });
  }

  return (take, root) => {
    desk.send(EVENTS.onGeneration, take);
    desk.mac.take(take, root);
    desk.jobs.changed(take);
    makePoster(take, root);
    desk.prepaidTakes.note(take);

    const { id, provider } = take;
    const isRefused = OF_ACCOUNT.includes(take.phase);
    // Whoever goes to the settings then finds the same told there, for as long as it is so.
    if (provider && (isRefused || refused.delete(id))) read(provider);
    if (isRefused) refused.add(id);
    if (!provider || !PREPAID.includes(provider) || isOnItsWay(take) || ended.has(id)) return;
    ended.add(id);
    read(provider);
  };
}
