import { byMark } from "../../app/marks.ts";

/** For who is led to the board for a line: beside it a picture or the voices come first, and may leave no room for it. */
export const showRead = (): void =>
  void requestAnimationFrame(() => {
    const read = document.querySelector<HTMLElement>(byMark("read"));
    read?.scrollIntoView({ block: "center" });
    // Its presses come next, by keys, too.
    read?.focus({ preventScroll: true });
  });
