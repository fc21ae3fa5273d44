import { statSync } from "node:fs";
import { join } from "node:path";
import type { Production } from "../../shared/records.ts";
import { withinCeiling } from "../../shared/takes/ceiling.ts";
import { own } from "../../shared/values.ts";
import { FORMER_PROJECT_FILE, PROJECT_FILE } from "../store/paths.ts";
import { readProjectFile } from "../store/projectFile.ts";
import { isMissing } from "../store/recordFiles.ts";
import { ProjectStore } from "../store/store.ts";
import { unreadableLedger } from "./budget.ts";

/** What may be spent beside a folder's own budget: on each episode, and over every folder that the desk opens. */

/* Episodes */

/** A price that an episode would pay. */
export interface CeilingAsk {
  productionId?: string | undefined;
  usd?: number | null | undefined;
}

/** The first episode, in the order of the asks, that they would take past its ceiling. */
export function pastCeiling(
  productions: readonly Production[],
  spent: Readonly<Record<string, number>>,
  asks: readonly CeilingAsk[],
): { productionId: string; ceiling: number } | null {
  const sums = new Map<string, number>();
  for (const { productionId, usd } of asks) {
    if (productionId !== undefined) {
      sums.set(productionId, (sums.get(productionId) ?? 0) + (usd ?? 0));
    }
  }
  for (const [productionId, usd] of sums) {
    const ceiling = productions.find(({ id }) => id === productionId)?.brief.budgetUsd;
    if (ceiling !== undefined && !withinCeiling(ceiling, own(spent, productionId) ?? 0, usd)) {
      return { productionId, ceiling };
    }
  }
  return null;
}

/* The desk as a whole. No build sets such a ceiling. */

/** Fails where nobody can tell what the folder spent. */
function recordedSpend(root: string): number {
  const state = new ProjectStore(root).state();
  const files = unreadableLedger(state);
  if (files.length > 0) throw new Error(`unreadable ledger: ${files.join(", ")}`);
  const { totalUsd } = state.spend;
  if (!Number.isFinite(totalUsd)) throw new Error("unreadable ledger: its spend is not a number");
  return totalUsd;
}

/** Fails where a folder can't be looked into: it may still be a project. */
const stillAProject = (root: string): boolean =>
  [PROJECT_FILE, FORMER_PROJECT_FILE].some((name) => {
    try {
      return statSync(join(root, name)).isFile();
    } catch (error) {
      if (isMissing(error)) return false;
      throw error;
    }
  });

function sampleFolder(root: string): boolean {
  try {
    return readProjectFile(root).sample === true;
  } catch {
    return false;
  }
}

export interface CeilingReads {
  isProject(root: string): boolean;
  spent(root: string): number;
  sample(root: string): boolean;
}

export interface DeskCeiling {
  /** A folder was opened. What it spends counts from then on, unless it is a sample. */
  note(root: string): void;
  /** What is left for a folder beside what all the others spent. */
  allowance(root: string): number;
}

export function createCeiling(
  ceiling: number,
  read: CeilingReads = { isProject: stillAProject, spent: recordedSpend, sample: sampleFolder },
): DeskCeiling {
  const opened = new Set<string>();

  function spentElsewhere(root: string): number {
    let spent = 0;
    for (const other of opened) {
      if (other === root) continue;
      if (read.isProject(other)) spent += read.spent(other);
      else opened.delete(other);
    }
    return spent;
  }

  return {
    note(root) {
      if (!read.sample(root)) opened.add(root);
    },
    allowance(root) {
      try {
        const left = ceiling - spentElsewhere(root);
        return Number.isFinite(left) ? Math.max(0, left) : 0;
      } catch {
        // A spend that nobody knows leaves nothing to spend.
        return 0;
      }
    },
  };
}
