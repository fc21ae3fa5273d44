import { type ReactNode, type Ref, useId } from "react";
import "./InspectorSection.css";

export function InspectorSection({
  title,
  sentence,
  label,
  corner,
  ref,
  children,
}: {
  title: ReactNode;
  sentence?: ReactNode;
  /** Its name, where that is more than its title. */
  label?: string;
  /** A press at the end of its title's line, as one that closes it. */
  corner?: ReactNode;
  ref?: Ref<HTMLElement>;
  children?: ReactNode;
}) {
  const titleId = useId();
  return (
    <section
      ref={ref}
      tabIndex={-1}
      className="inspectorSection"
      {...(label === undefined ? { "aria-labelledby": titleId } : { "aria-label": label })}
    >
      {corner && <div className="inspectorSection-corner">{corner}</div>}
      <h2 id={titleId}>{title}</h2>
      {sentence && <p className="inspectorSection-sentence">{sentence}</p>}
      {children}
    </section>
  );
}
