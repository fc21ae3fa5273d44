/** The least distance of a floating panel from the window's edge, and from what it belongs to. */
const FLOAT_MARGIN = 8;

export interface Placement {
  left: number;
  top: number;
  maxHeight: number;
}

type Side = "below" | "above";

/** Where a panel of a wanted size lies beside its anchor, all of it within the window. It keeps the side of its last place. */
export function placeFloating(
  anchor: Pick<DOMRect, "left" | "right" | "top" | "bottom">,
  panel: { width: number; height: number },
  window: { width: number; height: number },
  prefer: Side = "below",
  last?: Placement | null,
): Placement {
  const below = window.height - anchor.bottom - 2 * FLOAT_MARGIN;
  const above = anchor.top - 2 * FLOAT_MARGIN;
  const fitsBelow = panel.height <= below;
  const fitsAbove = panel.height <= above;
  const isBelow = last
    ? last.top > anchor.top
    : prefer === "below"
      ? fitsBelow || (!fitsAbove && below >= above)
      : !fitsAbove && above < below;
  const maxHeight = Math.min(panel.height, isBelow ? below : above);
  const top = isBelow ? anchor.bottom + FLOAT_MARGIN : anchor.top - FLOAT_MARGIN - maxHeight;

  const farthest = window.width - FLOAT_MARGIN - panel.width;
  const left = anchor.left <= farthest ? anchor.left : anchor.right - panel.width;
  return {
    left: Math.max(FLOAT_MARGIN, Math.min(left, farthest)),
    top: Math.max(FLOAT_MARGIN, top),
    maxHeight,
  };
}

/** The same once its contents changed. Its top edge stays, and so does whatever the creator types into. */
export const placeSteadily = (
  last: Placement,
  anchor: Pick<DOMRect, "top">,
  panel: { height: number },
  window: { height: number },
): Placement => {
  const end = last.top > anchor.top ? window.height : anchor.top;
  return { ...last, maxHeight: Math.min(panel.height, end - FLOAT_MARGIN - last.top) };
};
