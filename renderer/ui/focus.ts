import { byMark, markName } from "../app/marks.ts";

/** Where the keyboard is, and where it may go. */

const FOCUSABLE = [
  ...["button", "input", "select", "textarea"].map((control) => `${control}:not(:disabled)`),
  "a[href]",
  "[tabindex]",
].join();

/** What Tab reaches, in the order of the page. */
export const focusablesIn = (element: Element): HTMLElement[] =>
  [...element.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (found) => found.tabIndex >= 0 && found.checkVisibility({ visibilityProperty: true }),
  );

/** Whatever had the focus is gone or off, and the next Tab would start at the top of the page. */
export function isFocusLost(): boolean {
  const { activeElement, body } = document;
  // A press that was just switched off has it until the page is painted.
  return activeElement === null || activeElement === body || activeElement.matches(":disabled");
}

/** Which of some elements has the focus; -1 for none. */
export const placeOfFocus = (elements: readonly Element[]): number =>
  document.activeElement ? elements.indexOf(document.activeElement) : -1;

/** A `ref` for what has the focus as soon as it is there. */
export const focusNow = (element: HTMLElement | null): void => element?.focus();

/**
 * A `ref` for a part whose presses may go, or be switched off, with what they did: it has the focus in their place. Of
 * parts that lie in each other, the innermost has it.
 */
export function keepFocus(part: HTMLElement | null): (() => void) | undefined {
  if (!part) return undefined;
  part.toggleAttribute(markName("keeps-focus"), true);
  /** Around the focus, while that is in here. */
  let innermost: HTMLElement | null = null;
  const note = ({ target }: Event) => {
    const isInside = target instanceof Element && part.contains(target);
    innermost = isInside ? target.closest(byMark("keeps-focus")) : null;
  };
  // A frame later: a dialog that goes at the same time may know a better place.
  const changes = new MutationObserver(() =>
    requestAnimationFrame(() => {
      if (!innermost || !isFocusLost()) return;
      (innermost.isConnected ? innermost : part).focus({ preventScroll: true });
    }),
  );
  changes.observe(part, { childList: true, subtree: true, attributeFilter: ["disabled"] });
  addEventListener("focusin", note);
  // A press beside whatever can have the focus gives it up on purpose.
  addEventListener("pointerdown", note);
  return () => {
    changes.disconnect();
    removeEventListener("focusin", note);
    removeEventListener("pointerdown", note);
  };
}
