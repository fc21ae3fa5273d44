import type { ReactNode } from "react";
import { useWords } from "../../app/words.ts";
import "./YoursMark.css";

/** Beside what the creator made different from Mivo's crew, with the press that puts it back. */
export function YoursMark({ back }: { back?: ReactNode }) {
  const t = useWords();
  return (
    <span className="yoursMark">
      <b>{t("show:crewAdjust.roles.yours")}</b>
      {back}
    </span>
  );
}
