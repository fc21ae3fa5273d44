import { type ReactNode, useId } from "react";
import { joinClasses } from "../../ui/classes.ts";
import { keepFocus } from "../../ui/focus.ts";
import "./AdjustRow.css";

/** One thing to adjust. Paragraphs beside its control stand under it. */
export function AdjustRow({
  label,
  hint,
  wide,
  mark,
  right,
  children,
}: {
  label: ReactNode;
  hint?: ReactNode;
  /** Without a column at its end. */
  wide?: boolean;
  /** After the control. */
  mark?: ReactNode;
  right?: ReactNode;
  children: ReactNode;
}) {
  const id = useId();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be a grid with its legend in a column.
    <div
      ref={keepFocus}
      role="group"
      tabIndex={-1}
      aria-labelledby={id}
      className={joinClasses("adjustRow", wide && "adjustRow-wide")}
    >
      <div>
        <span id={id}>{label}</span>
        {hint && <small>{hint}</small>}
      </div>
      <div className="adjustRow-control">
        {children}
        {mark}
      </div>
      {!wide && <div className="adjustRow-right">{right}</div>}
    </div>
  );
}
