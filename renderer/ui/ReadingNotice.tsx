import type { ReactNode } from "react";
import { useWords } from "../app/words.ts";
import { InfoIcon } from "./icons.ts";
import type { ReadingReason } from "./readingReason.ts";
import "./ReadingNotice.css";

/** Under the bar of a page whose folder is only read. What can be done about it stands at its end. */
export function ReadingNotice({
  reason,
  children,
}: {
  reason: ReadingReason | undefined;
  children?: ReactNode;
}) {
  const t = useWords();
  if (!reason) return null;
  return (
    <div className="readingNotice">
      <InfoIcon />
      <p>{t(`show:page.reading.${reason}`)}</p>
      {children}
    </div>
  );
}
