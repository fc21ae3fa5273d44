import type { ReactNode } from "react";
import "./Problem.css";

/** Why an account can't be used, or could not be connected. */
export const Problem = ({ children }: { children: ReactNode }) => (
  <p role="alert" className="accountProblem">
    {children}
  </p>
);
