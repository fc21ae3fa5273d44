import type { ReactNode } from "react";
import { LessIcon, MoreIcon } from "./icons.ts";
import "./Stepper.css";

interface StepperProps {
  label: string;
  /** The names of its two presses. */
  less: string;
  more: string;
  onStep(step: 1 | -1): void;
  atLeast?: boolean;
  atMost?: boolean;
  /** The value: a text, or a field to type it in. */
  children: ReactNode;
}

/** A value that moves by a step. At its end a press rests, and keeps the focus. */
export const Stepper = ({ label, less, more, onStep, atLeast, atMost, children }: StepperProps) => (
  <fieldset aria-label={label} className="stepper">
    <button
      type="button"
      aria-label={less}
      aria-disabled={atLeast}
      onClick={() => !atLeast && onStep(-1)}
    >
      <LessIcon />
    </button>
    <span aria-live="polite">{children}</span>
    <button
      type="button"
      aria-label={more}
      aria-disabled={atMost}
      onClick={() => !atMost && onStep(1)}
    >
      <MoreIcon />
    </button>
  </fieldset>
);
