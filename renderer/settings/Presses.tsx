import type { ReactNode } from "react";
import "./Presses.css";

/** What can be done in a part of a sheet, side by side. */
export const Presses = ({ children }: { children: ReactNode }) => (
  <div className="presses">{children}</div>
);
