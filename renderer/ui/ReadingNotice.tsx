/*
 * Picks the words of a page notice by the reason, so "held" reads show:page.reading.held, and puts
 * the children inside it. Without a reason nothing is drawn.
 */
import type { ReactNode } from "react";
import { useWords } from "../app/words.ts";
import { PageNotice } from "./PageNotice.tsx";
import type { ReadingReason } from "./readingReason.ts";

/** On a page whose folder is only read. */
export function ReadingNotice({
  reason,
  children,
}: {
  reason: ReadingReason | undefined;
  children?: ReactNode;
}) {
  const t = useWords();
  return reason && <PageNotice words={t(`show:page.reading.${reason}`)}>{children}</PageNotice>;
}
