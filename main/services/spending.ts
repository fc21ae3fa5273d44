import { byCodeUnits } from "../../shared/fingerprint.ts";
import { shownUsd, upToCents } from "../../shared/money.ts";
import type { JournalEntry, Take } from "../../shared/records.ts";
import { isLost, isReservation, taskOf } from "../../shared/takes/journal.ts";
import { acquiredBy, countedUsd, type MoneyCode, takeMoney } from "../../shared/takes/money.ts";
import { isOwnPicture } from "../../shared/takes/ownPictures.ts";

/** What a folder's records say was spent, by each take and each run of the writer. */

export type SpendingEntry = TakeEntry | RunEntry;

interface Entry {
  id: string;
  at: string;
  provider: Take["provider"];
  model: string;
  modelLabel: string | undefined;
  estimateUsd: number | undefined;
  /** What it adds to the folder's spend. */
  countedUsd: number;
  /** The production whose spending it is. */
  productionId: string | undefined;
}

export interface TakeEntry extends Entry {
  kind: "take";
  takeKind: Take["kind"];
  /** A copy is counted in the folder that it came from. */
  money: MoneyCode | { code: "copy"; usd: number };
  shotId: string | undefined;
  looseShotId: string | undefined;
  verdict: string | undefined;
}

export interface RunEntry extends Entry {
  kind: "agent" | "doctor";
  task: string;
  money: MoneyCode;
}

function takeEntry(take: Take): TakeEntry {
  const { id, provider, model, modelLabel, estimateUsd, links, importedFrom } = take;
  const usd = countedUsd(take) ?? 0;
  const productionId = acquiredBy(take);
  const isOfShot = productionId !== undefined && links?.productionId === productionId;
  return {
    id,
    at: take.createdAt,
    kind: "take",
    takeKind: take.kind,
    provider,
    model,
    modelLabel,
    estimateUsd,
    countedUsd: importedFrom ? 0 : usd,
    money: importedFrom ? { code: "copy", usd: shownUsd(usd) } : takeMoney(take),
    productionId,
    shotId: isOfShot ? links.shotId : undefined,
    looseShotId: take.looseShot?.id,
    verdict: take.verdict,
  };
}

/** What a run counts, by its last line in the journal. */
function runMoney(last: JournalEntry): { counted: number; money: MoneyCode } {
  const { costUsd, estimateUsd = 0 } = last;
  const counted = costUsd ?? estimateUsd;
  if (isReservation(last)) return { counted, money: { code: "held", usd: upToCents(counted) } };
  const usd = shownUsd(counted);
  if (costUsd !== undefined) return { counted, money: { code: "cost", usd, estimated: false } };
  if (counted <= 0) return { counted: 0, money: { code: "not_billed" } };
  return {
    counted,
    money: isLost(last) ? { code: "may_be_billed", usd } : { code: "cost", usd, estimated: true },
  };
}

type Lines = [JournalEntry, ...JournalEntry[]];

/** The lines of each run. One without a run is a run of its own, named by its place. */
function runsOf(journal: readonly JournalEntry[]): Map<string, Lines> {
  const runs = new Map<string, Lines>();
  journal.forEach((line, i) => {
    const id = line.runId || `journal-${i + 1}`;
    const lines = runs.get(id);
    if (lines) lines.push(line);
    else runs.set(id, [line]);
  });
  return runs;
}

function runEntry([id, lines]: [string, Lines]): RunEntry {
  const [first] = lines;
  const last = lines.at(-1) ?? first;
  const { counted, money } = runMoney(last);
  const task = taskOf(last);
  return {
    id,
    at: first.at,
    kind: task === "enhance" ? "doctor" : "agent",
    task,
    provider: last.provider,
    model: last.model,
    modelLabel: lines.find(({ modelLabel }) => modelLabel)?.modelLabel,
    estimateUsd: lines.find(isReservation)?.estimateUsd ?? last.estimateUsd,
    countedUsd: counted,
    money,
    productionId: last.productionId,
  };
}

/** The newest first. */
export const spendingEntries = (folder: {
  generations: readonly Take[];
  journal: readonly JournalEntry[];
}): SpendingEntry[] =>
  [
    ...folder.generations.filter((take) => !isOwnPicture(take)).map(takeEntry),
    ...[...runsOf(folder.journal)].map(runEntry),
  ].sort((a, b) => byCodeUnits(b.at, a.at) || byCodeUnits(b.id, a.id));
