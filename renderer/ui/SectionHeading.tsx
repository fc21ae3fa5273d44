import type { ReactNode } from "react";
import { joinClasses } from "./classes.ts";
import "./SectionHeading.css";

/** The head of a part of a page. */
export const SectionHeading = ({
  id,
  title,
  intro,
  right,
  wide = false,
}: {
  /** Of the title, for the part to be named by. */
  id: string;
  title: ReactNode;
  intro?: ReactNode;
  right?: ReactNode;
  /** The intro may run longer. */
  wide?: boolean;
}) => (
  <div className="sectionHeading">
    <div>
      <h2 id={id}>{title}</h2>
      {intro && <p className={joinClasses(wide && "sectionHeading-wide")}>{intro}</p>}
    </div>
    {right}
  </div>
);
