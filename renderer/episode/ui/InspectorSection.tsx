import { type ReactNode, useId } from "react";
import "./InspectorSection.css";

export function InspectorSection({
  title,
  sentence,
  label,
  children,
}: {
  title: ReactNode;
  sentence?: ReactNode;
  /** Its name, where that is more than its title. */
  label?: string;
  children?: ReactNode;
}) {
  const titleId = useId();
  return (
    <section
      className="inspectorSection"
      {...(label === undefined ? { "aria-labelledby": titleId } : { "aria-label": label })}
    >
      <h2 id={titleId}>{title}</h2>
      {sentence && <p className="inspectorSection-sentence">{sentence}</p>}
      {children}
    </section>
  );
}
