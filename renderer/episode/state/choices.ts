import { clearReplacement, replacementsKey } from "../../takes/replacements.ts";
import {
  type FinishedTake,
  holdsTake,
  pickIntentFor,
  type SlotKey,
  slotKeyOf,
  type TakeSlot,
} from "../../takes/slots.ts";
import type { EpisodeEdits } from "./changes.ts";
import type { EpisodeData } from "./data.ts";

/** What the creator chooses themselves, over whatever they had asked for before. */

type Episode = Pick<EpisodeData, "state" | "production">;

/** A take that was asked for earlier does not take the slot when it lands. */
export function keepChoice({ state, production }: Episode, slot: SlotKey): void {
  clearReplacement(replacementsKey(state.file.id, production.id), slot);
}

export function chooseTake(
  episode: Episode,
  { act }: Pick<EpisodeEdits, "act">,
  slot: TakeSlot,
  take: FinishedTake,
): void {
  keepChoice(episode, slotKeyOf(slot));
  void act(pickIntentFor(slot, take), (view) => holdsTake(slot, view, take));
}
