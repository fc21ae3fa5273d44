/** The least distance of a floating panel from the window's edge, and from what it belongs to. */
const FLOAT_MARGIN = 8;

export interface Placement {
  left: number;
  top: number;
  /** As far as it may grow. */
  maxHeight: number;
}

/** "roomier" is for a panel that may grow once it is open. */
export type PreferredSide = "below" | "roomier";

/** Where a panel lies beside its anchor, all of it within the window. It keeps the side of its last place. */
export function placeFloating(
  anchor: Pick<DOMRect, "left" | "right" | "top" | "bottom">,
  panel: { width: number; height: number },
  window: { width: number; height: number },
  prefer: PreferredSide = "below",
  last?: Placement | null,
): Placement {
  const below = window.height - anchor.bottom - 2 * FLOAT_MARGIN;
  const above = anchor.top - 2 * FLOAT_MARGIN;
  const fitsBelow = prefer === "below" && panel.height <= below;
  const fitsAbove = prefer === "below" && panel.height <= above;
  const isBelow = last ? last.top > anchor.top : fitsBelow || (!fitsAbove && below >= above);
  const top = isBelow
    ? anchor.bottom + FLOAT_MARGIN
    : anchor.top - FLOAT_MARGIN - Math.min(panel.height, above);

  const farthest = window.width - FLOAT_MARGIN - panel.width;
  const left = anchor.left <= farthest ? anchor.left : anchor.right - panel.width;
  return {
    left: Math.max(FLOAT_MARGIN, Math.min(left, farthest)),
    top: Math.max(FLOAT_MARGIN, top),
    maxHeight: isBelow ? below : above,
  };
}

/** The same once its contents changed. Its top edge stays, and so does whatever the creator types into. */
export const placeSteadily = (
  last: Placement,
  anchor: Pick<DOMRect, "top">,
  window: { height: number },
): Placement => {
  const end = last.top > anchor.top ? window.height : anchor.top;
  return { ...last, maxHeight: end - FLOAT_MARGIN - last.top };
};
