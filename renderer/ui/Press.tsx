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
  /** Another press is under way. It keeps the focus too, where a disabled one would lose it. */
  waiting?: boolean;
}

export function Press({
  look = "plain",
  small,
  price,
  busy,
  waiting,
  className,
  onClick,
  children,
  ...attributes
}: PressProps) {
  const isOff = busy || waiting;
  return (
    <button
      type="button"
      {...(look === "go" && marked("decision"))}
      {...attributes}
      className={joinClasses("press", `press-${look}`, small && "press-small", className)}
      onClick={isOff ? (event) => event.preventDefault() : onClick}
      {...(isOff && { "aria-busy": true, "aria-disabled": true })}
    >
      <span className="press-words">
        {/* In a sentence it would push the words behind it along. */}
        {busy && look !== "text" && <Alive />}
        {children}
      </span>
      {price}
    </button>
  );
}
