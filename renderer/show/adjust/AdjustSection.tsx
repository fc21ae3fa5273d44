import { type ReactNode, useId } from "react";
import "./AdjustSection.css";

/** A part of the adjust dialog. */
export function AdjustSection({
  title,
  aside,
  children,
}: {
  title?: ReactNode;
  /** At the other end of the title's line. */
  aside?: ReactNode;
  children: ReactNode;
}) {
  const id = useId();
  return (
    <section className="adjustSection" aria-labelledby={title ? id : undefined}>
      {title && (
        <header>
          <h3 id={id}>{title}</h3>
          {aside}
        </header>
      )}
      {children}
    </section>
  );
}
