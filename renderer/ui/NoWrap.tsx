import type { ReactNode } from "react";
import { DOT_SEPARATOR } from "./dots.ts";

/** The last part of a dotted line, which stays on the line of its dot. */
export const NoWrap = ({ children }: { children: ReactNode }) => (
  <span style={{ whiteSpace: "nowrap" }}>
    {DOT_SEPARATOR}
    {children}
  </span>
);
