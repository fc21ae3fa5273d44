import type { ReactNode } from "react";
import { useProject } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { BackIcon } from "../ui/icons.ts";
import { Press } from "../ui/Press.tsx";
import { ReadingNotice } from "../ui/ReadingNotice.tsx";
import { readingReason } from "../ui/readingReason.ts";
import "./EpisodeRoute.css";

export interface EpisodeRouteProps {
  productionId: string;
  onBack: () => void;
  /** Opens another episode in place of this one. */
  onOpen: (productionId: string) => void;
  /** What the window adds to the bar: its way home, and its own presses. */
  bar: { start: ReactNode; end: ReactNode };
}

/** The page of an episode. */
export function EpisodeRoute({ productionId, onBack, bar }: EpisodeRouteProps) {
  const project = useProject();
  const t = useWords();
  const production = project.productions.find(({ id }) => id === productionId);
  return (
    <div className="episode">
      <div className="episode-bar">
        {bar.start}
        <Press look="quiet" onClick={onBack}>
          <BackIcon />
          {t("episode:gone.back")}
        </Press>
        <h1>{production?.title ?? t("episode:gone.title")}</h1>
        {bar.end}
      </div>
      <ReadingNotice reason={readingReason(project)} />
    </div>
  );
}
