import { byMark } from "../../app/marks.ts";

/** For who is led to where a line is made anew: on the board a picture or the voices may leave no room for it. */
export const showRead = (): void =>
  void requestAnimationFrame(() => {
    const read = document.querySelector<HTMLElement>(byMark("read"));
    read?.scrollIntoView({ block: "center" });
    // Its presses come next, by keys, too.
    read?.focus({ preventScroll: true });
  });
