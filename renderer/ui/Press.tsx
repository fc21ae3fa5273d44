import type { ComponentProps, ReactNode } from "react";
import { marked } from "../app/marks.ts";
import { Alive } from "./Alive.tsx";
import { joinClasses } from "./classes.ts";
import "./Press.css";

export interface PressProps extends ComponentProps<"button"> {
  /** "go" is the one next press of a screen; "text" stands within a sentence. */
  look?: "plain" | "quiet" | "text" | "go";
  small?: boolean;
  /** A `PriceChip`: the stub of a go press. */
  price?: ReactNode;
  /** What was pressed is under way. It keeps the focus, and can't be pressed again. */
  busy?: boolean;
}

export function Press({
  look = "plain",
  small,
  price,
  busy,
  className,
  onClick,
  children,
  ...attributes
}: PressProps) {
  return (
    <button
      type="button"
      {...(look === "go" && marked("decision"))}
      {...attributes}
      className={joinClasses("press", `press-${look}`, small && "press-small", className)}
      onClick={busy ? (event) => event.preventDefault() : onClick}
      {...(busy && { "aria-busy": true, "aria-disabled": true })}
    >
      <span className="press-words">
        {busy && <Alive />}
        {children}
      </span>
      {price}
    </button>
  );
}
