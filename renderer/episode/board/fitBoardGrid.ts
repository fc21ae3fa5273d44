import type { FormatId } from "../../../shared/records.ts";
import { frameRatio } from "../ui/frameRatio.ts";

/** How large the board's cards are: so that all of them are seen at once, where that is possible. In pixels. */

export interface BoardFit {
  columns: number;
  width: number;
  /** Every card is seen without scrolling. */
  whole: boolean;
  /** Narrow cards say less. */
  compact: boolean;
}

export interface CardRules {
  /** A picture's height over its width. */
  ratio: number;
  min: number;
  /** Where the board has to scroll. */
  preferred: number;
  max: number;
}

/** What is kept free under a picture for its caption. */
export const CAPTION_HEIGHT = 52;
export const COMPACT_CAPTION_HEIGHT = 36;

const COMPACT_WIDTH = 140;

export const BOARD_GAP = { across: 12, down: 14 };

export const boardCardRules = (format: FormatId): CardRules => {
  const ratio = 1 / frameRatio(format);
  return ratio > 1
    ? { ratio, min: 96, preferred: 150, max: 280 }
    : { ratio, min: 260, preferred: 300, max: 480 };
};

export function fitBoardGrid(
  width: number,
  height: number,
  count: number,
  { ratio, min, preferred, max }: CardRules,
  gap = BOARD_GAP,
): BoardFit {
  const most = Math.max(1, count);
  const widthOf = (columns: number): number => (width - (columns - 1) * gap.across) / columns;

  let best: BoardFit | undefined;
  for (let columns = 1; columns <= most && widthOf(columns) >= min; columns += 1) {
    const rows = Math.ceil(count / columns);
    const widest = (caption: number, limit: number): number => {
      const byHeight = (height - (rows - 1) * gap.down - rows * caption) / (rows * ratio);
      return Math.floor(Math.min(widthOf(columns), byHeight, limit));
    };
    const roomy = widest(CAPTION_HEIGHT, max);
    const compact = roomy < COMPACT_WIDTH;
    const card = compact ? widest(COMPACT_CAPTION_HEIGHT, Math.min(max, COMPACT_WIDTH - 1)) : roomy;
    if (card >= min && card > (best?.width ?? 0)) {
      best = { columns, width: card, whole: true, compact };
    }
  }
  if (best) return best;

  const preferredColumns = Math.floor((width + gap.across) / (preferred + gap.across));
  const columns = Math.max(1, Math.min(most, preferredColumns));
  const card = Math.max(1, Math.floor(Math.min(max, widthOf(columns))));
  return { columns, width: card, whole: false, compact: card < COMPACT_WIDTH };
}
