import type { KeyboardEvent } from "react";
import { placeOfFocus } from "./focus.ts";
import { keyOf } from "./keys.ts";

const STEPS: Partial<Record<string, number>> = {
  ArrowRight: 1,
  ArrowDown: 1,
  ArrowLeft: -1,
  ArrowUp: -1,
};

/** For the element around a group of radios of which one is always in the tab order: the chosen one, or the first. */
export const radioArrowKeys =
  <Choice>(choices: readonly Choice[], choose: (choice: Choice) => void) =>
  (event: KeyboardEvent<HTMLElement>): void => {
    const step = STEPS[keyOf(event)];
    if (step === undefined) return;
    event.preventDefault();
    const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')];
    const place = (placeOfFocus(radios) + step) % radios.length;
    const next = choices.at(place);
    if (next === undefined) return;
    choose(next);
    // At once: the choice may be drawn only when main has taken it.
    radios.at(place)?.focus();
  };
