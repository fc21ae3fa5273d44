import type { ReactNode } from "react";
import { InfoIcon } from "./icons.ts";
import "./PageNotice.css";

/** Under the bar of a page, and about all of it: it is read out as it comes. What can be done stands at its end. */
export function PageNotice({ words, children }: { words: string; children?: ReactNode }) {
  return (
    <div className="pageNotice">
      <InfoIcon />
      <p role="alert">{words}</p>
      {children}
    </div>
  );
}
