import type { KeyboardEvent } from "react";
import { keyOf } from "./keys.ts";

const STEPS: Partial<Record<string, number>> = {
  ArrowRight: 1,
  ArrowDown: 1,
  ArrowLeft: -1,
  ArrowUp: -1,
};

/** For the element around a group of radios of which one is always in the tab order: the chosen one, or the first. */
export const radioArrowKeys =
  <Choice>(choices: readonly Choice[], current: Choice, choose: (choice: Choice) => void) =>
  (event: KeyboardEvent<HTMLElement>): void => {
    const step = STEPS[keyOf(event)];
    if (step === undefined) return;
    event.preventDefault();
    const at = Math.max(0, choices.indexOf(current));
    const next = choices.at((at + step) % choices.length);
    if (next === undefined) return;
    choose(next);
    const group = event.currentTarget;
    // The choice is drawn by then.
    requestAnimationFrame(() =>
      group.querySelector<HTMLElement>('[role="radio"][aria-checked="true"]')?.focus(),
    );
  };
