import { useEffect } from "react";
import type { StatsSource, StatsView } from "../../shared/counts.ts";
import { byMark } from "./marks.ts";
import { createModuleStore } from "./moduleStore.ts";

/** The usage counts as main last told them, and the sheet that shows them. */

const counts = createModuleStore<StatsView | null>(null);
let started = false;
/** How often main told the counts since the window opened. */
let news = 0;

/** Takes what main tells, or answers to a change. */
export function acceptCounts(view: StatsView): void {
  news += 1;
  counts.set(view);
}

async function start(): Promise<void> {
  if (started) return;
  started = true;
  mivo.onStats(acceptCounts);
  const before = news;
  try {
    const view = await mivo.stats();
    // What came meanwhile is newer.
    if (news === before) counts.set(view);
  } catch {
    // The next news tell them.
  }
}

export function useCounts(): StatsView | null {
  useEffect(() => void start(), []);
  return counts.use();
}

export type CountsSheet =
  | { kind: "offer"; source: StatsSource }
  /** A month that waits for the creator's look, or one that left. */
  | { kind: "waiting" | "receipt"; id: string };

const sheet = createModuleStore<CountsSheet | null>(null);

export const useCountsSheet = sheet.use;
export const openCountsSheet = sheet.set;

/** The settings' own press that opens the sheet. */
export const countsShowButton = (): HTMLElement | null =>
  document.querySelector<HTMLElement>(byMark("counts-show"));
