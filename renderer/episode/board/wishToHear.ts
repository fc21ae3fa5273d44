import type { SlotView } from "../../takes/slots.ts";

/** A press that asked for a read means to hear that one, and no other that comes later. */
export interface WishToHear {
  /** The slot's takes when it was pressed. */
  before: ReadonlySet<string>;
  /** The read is on its way: its take is among the slot's. */
  sent: boolean;
}

export const wishToHear = ({ takes }: SlotView): WishToHear => ({
  before: new Set(takes.map(({ id }) => id)),
  sent: false,
});

/** What became of it: the file to play, "waits", or "over" where no read will come. */
export function wishedRead(
  { before, sent }: WishToHear,
  { takes, running, held }: Pick<SlotView, "takes" | "running" | "held">,
): { play: string } | "waits" | "over" {
  const made = takes.filter(({ id }) => !before.has(id));
  const chosen = made.find(held);
  if (chosen) return { play: chosen.output.path };
  // One that has landed is about to be chosen.
  return !sent || running || made.length > 0 ? "waits" : "over";
}
