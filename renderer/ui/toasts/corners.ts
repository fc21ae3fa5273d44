/** Where the toasts lie: in a corner of the window in which they cover nothing that the creator has to press. */

interface Size {
  width: number;
  height: number;
}

export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface Margins {
  left: number;
  top: number;
  /** To the window's right edge, and to whatever lies along its foot. */
  gap: number;
  bottom?: number;
}

export const TOAST_GAP = 20;
export const TOAST_WIDTH = 420;
export const NARROW_TOAST_WIDTH = 300;

/** In the order in which they are tried. */
const TOAST_CORNERS = ["bottom-right", "top-right", "bottom-left", "top-left"] as const;

export type ToastCorner = (typeof TOAST_CORNERS)[number];

export function toastBox(corner: ToastCorner, stack: Size, window: Size, margins: Margins): Box {
  const { gap, bottom = 0 } = margins;
  const left = corner.endsWith("right") ? window.width - gap - stack.width : margins.left;
  const top = corner.startsWith("bottom")
    ? window.height - bottom - gap - stack.height
    : margins.top;
  return { left, top, right: left + stack.width, bottom: top + stack.height };
}

const overlaps = (one: Box, other: Box): boolean =>
  one.left < other.right &&
  other.left < one.right &&
  one.top < other.bottom &&
  other.top < one.bottom;

/**
 * Every corner as wide as toasts get, then every corner narrow. Where each lies on some press that spends, they are
 * tried again for the decisions alone; where none is free even then, it is the first one, narrow.
 */
export function chooseToastCorner(
  stack: { wide: Size; narrow: Size },
  window: Size,
  { decisions, paid }: { decisions: readonly Box[]; paid: readonly Box[] },
  margins: Margins,
): { corner: ToastCorner; narrow: boolean } {
  const tried = [false, true].flatMap((narrow) =>
    TOAST_CORNERS.map((corner) => ({ corner, narrow })),
  );
  const clearOf = (areas: readonly Box[]) =>
    tried.find(({ corner, narrow }) => {
      const box = toastBox(corner, narrow ? stack.narrow : stack.wide, window, margins);
      return !areas.some((area) => overlaps(area, box));
    });
  return (
    clearOf([...decisions, ...paid]) ??
    clearOf(decisions) ?? { corner: TOAST_CORNERS[0], narrow: true }
  );
}
