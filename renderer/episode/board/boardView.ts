import type { Shot } from "../../../shared/records.ts";
import type { WorkItem } from "../../takes/plan.ts";
import type { SlotView } from "../../takes/slots.ts";
import type { EpisodeMoney } from "../stepProps.ts";

/** What the board's pieces are given. */

/** A shot, as the board shows it. */
export interface BoardCardView {
  shot: Shot;
  /** Its place in the episode, from 1. */
  n: number;
  item: WorkItem;
  picture: SlotView;
}

/** What the board pays for. Each sends at the price that its press shows. */
export interface BoardActs {
  /** A batch is being sent: no other press pays meanwhile. */
  busy: boolean;
  money: EpisodeMoney;
  /** Null: one of them has no readable price. */
  usdOf(items: readonly WorkItem[]): number | null;
  /** `replace`: the new picture takes the place of the one that is there. */
  draw(item: WorkItem, replace: boolean): void;
  /** Draws a picture again, changed as the note says. */
  change(item: WorkItem, note: string, shownPath: string): void;
  /** Whether any was sent. */
  read(items: readonly WorkItem[], replace: boolean): Promise<boolean>;
}
