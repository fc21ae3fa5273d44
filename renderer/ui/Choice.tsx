import type { ReactNode } from "react";
import { joinClasses } from "./classes.ts";
import { radioArrowKeys } from "./radioArrowKeys.ts";
import "./Choice.css";

export interface Option<Value> {
  value: Value;
  words: ReactNode;
  title?: string;
}

interface ChoiceProps<Value> {
  options: readonly Option<Value>[];
  value: NoInfer<Value> | undefined;
  onChange(value: NoInfer<Value>): void;
  label?: string;
  labelledBy?: string;
  /** Side by side in one piece, apart from each other, or as cards that hold a sentence. */
  look?: "segments" | "chips" | "cards";
  disabled?: boolean;
  className?: string;
}

/** One of a few. Tab reaches the chosen one, and the arrows the others. */
export function Choice<Value extends string | number>({
  options,
  value,
  onChange,
  label,
  labelledBy,
  look = "segments",
  disabled,
  className,
}: ChoiceProps<Value>) {
  const values = options.map((option) => option.value);
  const reached = value !== undefined && values.includes(value) ? value : values[0];
  return (
    <div
      role="radiogroup"
      aria-label={label}
      aria-labelledby={labelledBy}
      className={joinClasses("choice", `choice-${look}`, className)}
      onKeyDown={reached === undefined ? undefined : radioArrowKeys(values, reached, onChange)}
    >
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          {...{ role: "radio", "aria-checked": option.value === value }}
          tabIndex={option.value === reached ? 0 : -1}
          title={option.title}
          disabled={disabled}
          onClick={() => onChange(option.value)}
        >
          {option.words}
        </button>
      ))}
    </div>
  );
}
