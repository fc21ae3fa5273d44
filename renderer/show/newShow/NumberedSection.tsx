import { type ReactNode, useId } from "react";
import "./NumberedSection.css";

export const StepNumber = ({ n }: { n: number }) => (
  <i className="stepNumber" aria-hidden>
    {n}
  </i>
);

/** One of the questions that a new show begins with. */
export function NumberedSection({
  n,
  title,
  htmlFor,
  children,
}: {
  n: number;
  title: string;
  /** The field that the title names. */
  htmlFor?: string;
  /** Given the id of the title. */
  children: (titleId: string) => ReactNode;
}) {
  const id = useId();
  return (
    <section className="numberedSection" aria-labelledby={id}>
      <h2>
        <StepNumber n={n} />
        {htmlFor === undefined ? (
          <span id={id}>{title}</span>
        ) : (
          <label id={id} htmlFor={htmlFor}>
            {title}
          </label>
        )}
      </h2>
      {children(id)}
    </section>
  );
}
