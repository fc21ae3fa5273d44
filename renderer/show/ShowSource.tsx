import { useMemo } from "react";
import type { Show } from "../../shared/records.ts";
import { countWords } from "../../shared/words.ts";
import { useWords } from "../app/words.ts";
import "./ShowSource.css";

/** What the writer was given: the idea, or how long a script. */
export function ShowSource({ show: { idea, pasted } }: { show: Show }) {
  const t = useWords();
  const count = useMemo(() => (pasted ? countWords(idea) : 0), [idea, pasted]);
  return (
    <p className="showSource">
      {pasted ? t("show:page.script", { count }) : t("show:page.idea", { idea: idea.trim() })}
    </p>
  );
}
