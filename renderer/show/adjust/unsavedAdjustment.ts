import { createKeptStore } from "../../app/keptStore.ts";
import type { Edits } from "./adjusting.ts";
import type { AdjustTarget } from "./target.ts";

/** What the creator changed in a crew and has neither confirmed nor discarded: its dialog opens on it again. */

export interface UnsavedAdjustment {
  edits: Edits;
  /** Whether a show's crew is also kept as one of the creator's own. */
  isKept: boolean;
  name: string;
  /** Of the target as they saw it. */
  key: string;
}

const unsaved = createKeptStore<(UnsavedAdjustment & { of: string }) | null>("adjustment", null);

function nameOf(target: AdjustTarget): string {
  switch (target.kind) {
    case "show":
      // Another show may lie there by now.
      return `${target.project.root} ${target.project.file.id}`;
    case "own":
      return `${target.file.crew.id} ${target.file.rev}`;
    case "new":
      return `${target.format} ${target.crew}`;
  }
}

export function unsavedAdjustment(target: AdjustTarget): UnsavedAdjustment | undefined {
  const kept = unsaved.get();
  return kept?.of === nameOf(target) ? kept : undefined;
}

export const keepAdjustment = (target: AdjustTarget, adjustment: UnsavedAdjustment): void =>
  unsaved.set({ ...adjustment, of: nameOf(target) });

export function forgetAdjustment(target: AdjustTarget): void {
  if (unsavedAdjustment(target)) unsaved.set(null);
}
