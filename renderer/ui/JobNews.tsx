import { type ReactNode, useState } from "react";

/** Read out once a job has ended and left another result than before. Whoever sees the page sees it there. */
export function JobNews({
  running,
  result,
  children,
}: {
  running: boolean;
  /** What the job replaces. A job that failed leaves it as it was. */
  result: string | number | undefined;
  children: ReactNode;
}) {
  const [last, setLast] = useState<{ running: boolean; before: typeof result }>();
  // As it stood then: what changes later is not the job's.
  const [told, tell] = useState<{ result: typeof result; news: ReactNode }>();
  if (running !== (last?.running ?? false)) {
    setLast({ running, before: running ? result : last?.before });
  }
  const isNews = last !== undefined && !running && result !== last.before;
  if (isNews && told?.result !== result) tell({ result, news: children });
  return (
    <p role="status" className="unseen">
      {isNews && told?.news}
    </p>
  );
}
