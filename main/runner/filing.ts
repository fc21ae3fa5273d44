import type { Production, Take } from "../../shared/records.ts";
import { same } from "../../shared/values.ts";
import { withTake } from "../store/commands/arrived.ts";
import type { ProjectStore } from "../store/store.ts";

/** A landed take joins the takes of the shot that it was made for. */

function filed(production: Production, shotId: string, takeId: string): Production {
  const sequences = production.sequences.map((sequence) => ({
    ...sequence,
    shots: sequence.shots.map((shot) => (shot.id === shotId ? withTake(shot, takeId) : shot)),
  }));
  return { ...production, sequences };
}

function fileIntoShot(store: ProjectStore, take: Take): void {
  // The creator may have moved the take while it was being made.
  const { productionId, shotId } = (store.generation(take.id) ?? take).links ?? {};
  if (productionId === undefined || shotId === undefined) return;
  const production = store.production(productionId);
  if (!production) return;
  const next = filed(production, shotId, take.id);
  if (!same(production, next)) store.saveProduction(next);
}

/**
 * An odd production, or one that can't be written, never costs the creator a take that is paid for and saved.
 * A newer desk's production is left alone.
 */
export function tryToFile(store: ProjectStore, take: Take, newer: (root: string) => boolean): void {
  try {
    if (!newer(store.root)) fileIntoShot(store, take);
  } catch {
    // The take is in the folder all the same, where the creator finds it.
  }
}
