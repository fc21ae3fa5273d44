import type { ReactNode } from "react";
import { joinClasses } from "../../ui/classes.ts";
import "./FactList.css";

/** Terms and what they say. Those that say nothing are left out. */
export const FactList = ({
  facts,
  stacked,
}: {
  facts: readonly (readonly [term: string, says: ReactNode])[];
  /** Each term stands above what it says. */
  stacked?: boolean;
}) => (
  <dl className={joinClasses("factList", stacked && "factList-stacked")}>
    {facts.map(
      ([term, says]) =>
        says && (
          <div key={term}>
            <dt>{term}</dt>
            <dd>{says}</dd>
          </div>
        ),
    )}
  </dl>
);
