import type { ReactNode } from "react";
import "./States.css";

interface State {
  disabled?: boolean;
  "data-forced"?: string;
}

const STATES: Record<string, State> = {
  "at rest": {},
  "pointed at": { "data-forced": "hover" },
  pressed: { "data-forced": "active" },
  focused: { "data-forced": "focus" },
  disabled: { disabled: true },
};

/** A control in each of its states. A picture of them shows what no pointer is there to show. */
export const States = ({
  name,
  children,
}: {
  name: string;
  children: (state: State) => ReactNode;
}) => (
  <section className="states">
    <h2>{name}</h2>
    {Object.entries(STATES).map(([words, state]) => (
      <figure key={words}>
        {children(state)}
        <figcaption>{words}</figcaption>
      </figure>
    ))}
  </section>
);
