import { type FolderState, unreadable } from "../../shared/folder.ts";
import { round } from "../../shared/money.ts";

/** What a folder may spend, and whether anybody knows what it has spent. */

/** The folder's own budget, held to what the desk may still spend there. Undefined: no budget applies. */
export function effectiveBudget(own: number | undefined, allowance?: number): number | undefined {
  const budget = Number.isFinite(own) ? own : undefined;
  if (allowance === undefined) return budget;
  const most = Number.isFinite(allowance) ? Math.max(0, allowance) : 0;
  return budget === undefined ? most : Math.min(budget, most);
}

/** A sum that is no number passes every budget. */
export const passesBudget = (budget: number, spent: number, usd: number): boolean =>
  !(round(spent + usd) <= round(budget));

export const unreadableLedger = (state: FolderState): string[] =>
  unreadable(state, ["generation", "journal"]);

/** The files behind a total that can't be told. Those that hold it stand in when each of them reads. */
export function unknownSpend(state: FolderState): string[] {
  const files = unreadableLedger(state);
  const known = files.length > 0 || Number.isFinite(state.spend.totalUsd);
  return known ? files : ["generations", "journal.jsonl"];
}
