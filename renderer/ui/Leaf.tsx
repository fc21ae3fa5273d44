import { type ComponentProps, type ReactNode, useId } from "react";
import { joinClasses } from "./classes.ts";
import "./Leaf.css";

/** A sheet of paper to write on. It lights up while it is written on. */
export function Leaf({
  label,
  aside,
  className,
  id,
  ...attributes
}: ComponentProps<"textarea"> & {
  label: ReactNode;
  /** At the other end of its head: how long the text is. */
  aside?: ReactNode;
}) {
  const ownId = useId();
  return (
    <div className={joinClasses("leaf", "paper", className)}>
      <div className="leaf-head">
        <label htmlFor={id ?? ownId}>{label}</label>
        <span>{aside}</span>
      </div>
      <textarea id={id ?? ownId} {...attributes} />
    </div>
  );
}
