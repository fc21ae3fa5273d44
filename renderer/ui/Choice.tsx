import type { ReactNode } from "react";
import { joinClasses } from "./classes.ts";
import { radioArrowKeys } from "./radioArrowKeys.ts";
import "./Choice.css";

export interface Option<Value> {
  value: Value;
  words: ReactNode;
  title?: string;
  /** The id of what describes it. */
  describedBy?: string;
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
  /** The option under the pointer or the focus; nothing once neither is on any. */
  onPoint?(value: NoInfer<Value> | undefined): void;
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
  onPoint,
}: ChoiceProps<Value>) {
  const values = options.map((option) => option.value);
  const reached = value !== undefined && values.includes(value) ? value : values[0];
  return (
    <div
      role="radiogroup"
      aria-label={label}
      aria-labelledby={labelledBy}
      className={joinClasses("choice", `choice-${look}`, className)}
      onPointerLeave={() => onPoint?.(undefined)}
      onBlur={() => onPoint?.(undefined)}
      onKeyDown={radioArrowKeys(values, onChange)}
    >
      {options.map((option) => (
        // biome-ignore lint/a11y/useSemanticElements: a native radio takes no words and no look of its own.
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === value}
          tabIndex={option.value === reached ? 0 : -1}
          title={option.title}
          aria-describedby={option.describedBy}
          onPointerEnter={() => onPoint?.(option.value)}
          onFocus={() => onPoint?.(option.value)}
          disabled={disabled}
          onClick={() => onChange(option.value)}
        >
          {option.words}
        </button>
      ))}
    </div>
  );
}
