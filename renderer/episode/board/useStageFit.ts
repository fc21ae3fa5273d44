import { type RefObject, useLayoutEffect, useState } from "react";
import type { FormatId } from "../../../shared/records.ts";
import { byMark } from "../../app/marks.ts";
import { type BoardFit, boardCardRules, fitBoardGrid } from "./fitBoardGrid.ts";

/** The stage's own, on both sides together. */
const PADDING = { across: 48, down: 24 };

/** Fits so many cards to the stage around an element, whenever its size changes. Nothing until it is on the page. */
export function useStageFit(
  inside: RefObject<HTMLElement | null>,
  count: number,
  format: FormatId,
): BoardFit | undefined {
  const [size, setSize] = useState({ width: 0, height: 0 });

  useLayoutEffect(() => {
    const stage = inside.current?.closest(byMark("stage"));
    if (!stage) return;
    const measure = (): void => {
      const width = stage.clientWidth - PADDING.across;
      const height = stage.clientHeight - PADDING.down;
      setSize((before) =>
        before.width === width && before.height === height ? before : { width, height },
      );
    };
    // Before the first paint: nothing is seen to change its size.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(stage);
    return () => observer.disconnect();
  }, [inside]);

  if (size.width <= 0) return undefined;
  return fitBoardGrid(size.width, size.height, count, boardCardRules(format));
}
