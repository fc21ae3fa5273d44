import type { ReactNode } from "react";
import "./InspectorBlock.css";

/** One thing about what is in hand, under a small heading. */
export const InspectorBlock = ({ kicker, children }: { kicker: string; children: ReactNode }) => (
  <section className="inspectorBlock">
    <h3>{kicker}</h3>
    {children}
  </section>
);
