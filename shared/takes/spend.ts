import { round, shownHeld, shownUsd } from "../money.ts";
import type { JournalEntry, Production, Take } from "../records.ts";
import { countingLines, isLost, isRefused, isReservation, taskOf } from "./journal.ts";
import {
  acquiredBy,
  costOrEstimate,
  countedUsd,
  isHeld,
  knownCost,
  shownTakeUsd,
} from "./money.ts";
import { isOwnPicture } from "./ownPictures.ts";

/** What a folder spent and holds, worked out afresh with every reading of it. */
export interface Spend {
  totalUsd: number;
  /** The part of the total that no provider has confirmed. */
  estimatedUsd: number;
  heldUsd: number;
  byProvider: Record<string, number>;
  byProduction: Record<string, number>;
  /** The takes that count. */
  count: number;
  /** The writer runs that cost anything. */
  runs: number;
  /** The writer runs that did not come back whole, where there are any. */
  lost?: LostRun[];
  /** Copies brought from other folders: they count nowhere else. */
  importedUsd?: number;
  /** The amounts as the creator reads them. */
  shown: {
    byProvider: Record<string, number>;
    byProduction: Record<string, number>;
    /** What belongs to no production. */
    loose: number;
    /** All that is settled. */
    spent: number;
  };
}

/** A run that may have been billed: it counts the most that it can have cost. */
export interface LostRun {
  task: string;
  provider: string;
  usd: number;
  production: string | undefined;
  episode: number | undefined;
  /** Whether nothing came of the same task since. */
  isLast: boolean;
}

/** One take or one writer run, as it counts. */
interface Item {
  usd: number;
  shownUsd: number;
  confirmed: boolean;
  held: boolean;
  provider: string | undefined;
  production: string | undefined;
}

function takeItem(take: Take): Item | null {
  const usd = countedUsd(take);
  return usd === null
    ? null
    : {
        usd,
        shownUsd: shownTakeUsd(take),
        confirmed: knownCost(take) !== undefined,
        held: isHeld(take),
        provider: take.provider,
        production: acquiredBy(take),
      };
}

interface RunItem extends Item {
  run: boolean;
  line: JournalEntry;
}

function runItems(journal: readonly JournalEntry[], productions: readonly Production[]): RunItem[] {
  const byEpisode = new Map<number | undefined, string>(
    productions.map(({ id, episode }) => [episode ?? 1, id]),
  );
  return countingLines(journal).map((line) => {
    const usd = line.costUsd ?? line.estimateUsd ?? 0;
    return {
      usd,
      shownUsd: usd,
      confirmed: line.costUsd !== undefined,
      held: isReservation(line),
      provider: line.provider,
      production: line.productionId ?? byEpisode.get(line.episode),
      run: Boolean(line.runId),
      line,
    };
  });
}

function lostRuns(runs: readonly RunItem[]): LostRun[] {
  const about = ({ line }: RunItem) => [taskOf(line), line.productionId, line.episode].join(" ");
  const last = new Map(
    runs.filter(({ line }) => !isRefused(line)).map((item) => [about(item), item]),
  );
  return runs
    .filter(({ line }) => isLost(line))
    .map((item) => ({
      task: taskOf(item.line),
      provider: item.line.provider,
      usd: item.usd,
      production: item.production,
      episode: item.line.episode,
      isLast: last.get(about(item)) === item,
    }));
}

type KeyOf = (item: Item) => string | undefined;
type Amount = "usd" | "shownUsd";

const sum = (items: Item[]): number => round(items.reduce((usd, item) => usd + item.usd, 0));

function sumsBy(keyOf: KeyOf, items: Item[], amount: Amount = "usd"): Map<string, number> {
  const sums = new Map<string, number>();
  for (const item of items) {
    const key = keyOf(item);
    if (key !== undefined) sums.set(key, (sums.get(key) ?? 0) + item[amount]);
  }
  return sums;
}

/** What each key shows: takes are rounded one by one, as on their cards, the runs of a key together. */
function shownBy(keyOf: KeyOf, takes: Item[], runs: Item[]): Map<string, number> {
  const takeSums = sumsBy(keyOf, takes, "shownUsd");
  const runSums = sumsBy(keyOf, runs);
  const shown = new Map<string, number>();
  for (const key of new Set([...takeSums.keys(), ...runSums.keys()])) {
    const usd = (takeSums.get(key) ?? 0) + shownUsd(runSums.get(key) ?? 0);
    if (usd > 0) shown.set(key, round(usd));
  }
  return shown;
}

/** Stands for no production where what is loose is summed too. */
const LOOSE = "";
const providerOf: KeyOf = (item) => item.provider;
const productionOf: KeyOf = (item) => item.production;
const productionOrLoose: KeyOf = (item) => item.production ?? LOOSE;

export function spendOf(
  takes: readonly Take[],
  journal: readonly JournalEntry[] = [],
  productions: readonly Production[] = [],
): Spend {
  const bought = takes.filter((take) => !isOwnPicture(take));
  const copies = bought.filter((take) => take.importedFrom).flatMap((take) => takeItem(take) ?? []);
  const made = bought.filter((take) => !take.importedFrom).flatMap((take) => takeItem(take) ?? []);
  const runs = runItems(journal, productions);
  const all = [...runs, ...made];
  const lost = lostRuns(runs);

  const settled = (items: Item[]) => items.filter((item) => !item.held);
  const shown = shownBy(productionOrLoose, made, runs);
  const loose = shown.get(LOOSE) ?? 0;
  shown.delete(LOOSE);
  const spent = shownBy(productionOrLoose, settled(made), settled(runs));

  return {
    totalUsd: sum(all),
    estimatedUsd: sum(all.filter((item) => !item.confirmed)),
    heldUsd: sum(all.filter((item) => item.held)),
    byProvider: Object.fromEntries(sumsBy(providerOf, all)),
    byProduction: Object.fromEntries(sumsBy(productionOf, all)),
    count: made.length,
    runs: runs.filter((item) => item.run && item.usd > 0).length,
    ...(lost.length > 0 && { lost }),
    ...(copies.length > 0 && { importedUsd: sum(copies) }),
    shown: {
      byProvider: Object.fromEntries(shownBy(providerOf, made, runs)),
      byProduction: Object.fromEntries(shown),
      loose,
      spent: round([...spent.values()].reduce((usd, entry) => usd + shownUsd(entry), 0)),
    },
  };
}

/**
 * What the spend meter shows: takes as their cards say, and what the folder's spend holds beyond them. Held
 * money is part of the total.
 */
export function shownSpend(project: { generations: readonly Take[]; spend: Spend }): {
  totalUsd: number;
  heldUsd: number;
} {
  let held = 0;
  let heldShown = 0;
  for (const take of project.generations) {
    if (take.importedFrom || isOwnPicture(take) || !isHeld(take)) continue;
    if (!Number.isFinite(costOrEstimate(take))) continue;
    held += costOrEstimate(take);
    heldShown += shownTakeUsd(take);
  }
  const runsHeld = Math.max(0, round(project.spend.heldUsd - held));
  const heldUsd = shownHeld(heldShown + runsHeld);
  return { totalUsd: round(project.spend.shown.spent + heldUsd), heldUsd };
}
