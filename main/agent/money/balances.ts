import { EVENTS } from "../../../shared/bridge.ts";
import { firstTakeModel } from "../../../shared/catalog/firstTake.ts";
import { providerName } from "../../../shared/catalog/providers.ts";
import { round, upToCents } from "../../../shared/money.ts";
import type { JournalEntry, ProjectFile, ProviderId, Take } from "../../../shared/records.ts";
import { heldOn } from "../../../shared/takes/held.ts";
import { PREPAID, type Purse, purseOf } from "../../../shared/takes/purse.ts";
import { effectiveBudget } from "../../runner/budget.ts";
import {
  BALANCE_EVERY_MS,
  BALANCE_SOON_MS,
  covers,
  focusRead,
  type SpendingFacts,
  spentByRunsSince,
} from "../../runner/purses.ts";
import { memo } from "../../store/recordLists.ts";
import type { Desk } from "../desk.ts";

/** What the prepaid accounts hold, less what this desk committed since they were read, and when they are read again. */
export interface Balances {
  /** What the desk committed on a provider since its balance was read. */
  holdsOn(provider: ProviderId, since: string): number;
  /** What decides whether the provider may be paid for something in the folder of that file. */
  factsOn(provider: ProviderId, file: ProjectFile): SpendingFacts & { held: number };
  /** Reads a balance now, or once more after the reading that goes on: calls in the meantime are one. */
  read(provider: ProviderId): void;
  /** The window has the focus again. */
  cameBack(): void;
  wentAway(): void;
  /** The creator opened OpenRouter's credits page. */
  creditOpened(): void;
  /** OpenRouter's balance is being read by somebody else. */
  balanceRead(): void;
  /** That reading refused a take, a batch or a run. Credit may have come since: the next press is to know of it. */
  readingRefused(readAt: string): void;
}

const OPENROUTER: ProviderId = "openrouter";

type Takes = readonly Take[];

export function createBalances(desk: Desk): Balances {
  const { connections, vault, jobs, runner, prepaidTakes, now } = desk;
  /** Those that go on, and whether another is to follow. */
  const readings = new Map<ProviderId, { again: boolean }>();
  /* When OpenRouter's last reading started, and when its credits page was opened. */
  let readAt = 0;
  let creditAt = 0;
  let refusedReading: string | undefined;
  let soon: NodeJS.Timeout | undefined;
  /** When the others were last read because the window came back. */
  const othersReadAt = new Map<ProviderId, number>();

  const hasKey = (provider: ProviderId): boolean => vault.get(provider) !== null;

  /** Counted once for all takes of a press: a folder may hold thousands. */
  const held = memo((provider: ProviderId, since: string, known: Takes, takes: Takes) =>
    heldOn(provider, [...known, ...takes], since),
  );

  /** In whatever folder. A record that a stranger sent holds nothing once its folder is left. */
  const knownOn = (provider: ProviderId, since: string): Takes =>
    [...prepaidTakes.on(provider, since), ...jobs.takes()].filter(({ id }) =>
      runner.vouchesFor(id),
    );

  /** A folder that does not read has nothing to count. */
  function recorded(): { takes: Takes; journal: readonly JournalEntry[] } {
    const store = desk.store();
    try {
      if (store) return { takes: store.state().generations, journal: store.journal() };
    } catch {
      // Its takes on their way still count: the desk follows them itself.
    }
    return { takes: [], journal: [] };
  }

  function holdsOn(provider: ProviderId, since: string): number {
    const { takes, journal } = recorded();
    return round(
      held(provider, since, knownOn(provider, since), takes) +
        jobs.agentHolds(provider) +
        spentByRunsSince(provider, journal, since),
    );
  }

  async function readWhileAsked(provider: ProviderId): Promise<void> {
    const reading = { again: true };
    readings.set(provider, reading);
    while (reading.again) {
      reading.again = false;
      if (provider === OPENROUTER) readAt = now();
      await connections.test(provider);
      desk.send(EVENTS.onProviders, connections.list());
    }
    readings.delete(provider);
  }

  function read(provider: ProviderId): void {
    const reading = readings.get(provider);
    if (reading) reading.again = true;
    else if (hasKey(provider)) void readWhileAsked(provider);
  }

  /** Whether the balance refused something, or would not pay for a first picture. */
  function isShort(purse: Purse): boolean {
    if (purse.readAt === refusedReading) return true;
    const first = firstTakeModel(desk.catalog().get(), (provider) => provider === OPENROUTER);
    const held = holdsOn(OPENROUTER, purse.readAt);
    return first !== undefined && !covers(purse, held, upToCents(first.usd));
  }

  function readOthers(): void {
    for (const provider of PREPAID) {
      const since = now() - (othersReadAt.get(provider) ?? 0);
      if (provider === OPENROUTER || !hasKey(provider) || since < BALANCE_EVERY_MS) continue;
      othersReadAt.set(provider, now());
      read(provider);
    }
  }

  return {
    holdsOn,
    factsOn(provider, file) {
      const purse = purseOf(connections.info(provider));
      return {
        provider,
        providerName: providerName(provider),
        purse,
        held: purse ? holdsOn(provider, purse.readAt) : 0,
        budget: effectiveBudget(file.budgetUsd),
        answered: desk.spendingAnswered(file),
      };
    },
    read,
    cameBack() {
      readOthers();
      if (!hasKey(OPENROUTER) || readings.has(OPENROUTER)) return;
      const purse = purseOf(connections.info(OPENROUTER));
      const wait = focusRead({
        now: now(),
        readAt: Math.max(readAt, purse ? Date.parse(purse.readAt) : 0),
        creditAt,
        short: purse !== null && isShort(purse),
      });
      clearTimeout(soon);
      if (wait === 0) read(OPENROUTER);
      else if (wait !== null) soon = setTimeout(() => read(OPENROUTER), wait).unref();
    },
    wentAway() {
      clearTimeout(soon);
    },
    creditOpened() {
      creditAt = now();
    },
    balanceRead() {
      readAt = now();
    },
    readingRefused(at) {
      refusedReading = at;
      if (now() - Date.parse(at) < BALANCE_SOON_MS) return;
      for (const provider of PREPAID) {
        const isRefused = purseOf(connections.info(provider))?.readAt === at;
        if (isRefused && !readings.has(provider)) read(provider);
      }
    },
  };
}
