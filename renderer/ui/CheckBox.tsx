/*
 * Draws a native checkbox inside its label and reports the new state as a plain boolean.
 */
import { type ComponentProps, type ReactNode, useId } from "react";
import { joinClasses } from "./classes.ts";
import "./CheckBox.css";

interface CheckBoxProps extends Omit<ComponentProps<"input">, "type" | "onChange"> {
  onChange(on: boolean): void;
  /** What it means, under its words. */
  hint?: ReactNode;
}

/**
 * The rest of the attributes come after `type` and `aria-describedby`, so a caller can replace the
 * description. The hint is hidden to stay out of the label's name, yet is still read through its
 * id.
 */
export function CheckBox({ onChange, hint, className, children, ...attributes }: CheckBoxProps) {
  const hintId = useId();
  return (
    <label className={joinClasses("checkBox", className)}>
      <input
        type="checkbox"
        aria-describedby={hint ? hintId : undefined}
        {...attributes}
        onChange={(event) => onChange(event.currentTarget.checked)}
      />
      <span>{children}</span>
      {hint && (
        <small id={hintId} aria-hidden>
          {hint}
        </small>
      )}
    </label>
  );
}
