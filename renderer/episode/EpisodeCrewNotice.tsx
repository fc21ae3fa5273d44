/*
 * Compares the crew kept with an episode to its show's and draws an offer to change over, a word
 * that it was done, or nothing. The comparison comes first, so an Undo that brings the old crew
 * back shows the offer again, though moved is still set.
 */
import { useState } from "react";
import { useAttempt } from "../app/attempt.ts";
import { useWords } from "../app/words.ts";
import { InfoIcon } from "../ui/icons.ts";
import { Press } from "../ui/Press.tsx";
import { crewLabels, hasOwnCrew } from "./rules/crewLabels.ts";
import type { StepProps } from "./stepProps.ts";
import "./EpisodeCrewNotice.css";

/** Tells that the episode is made by another crew than its show has now, and lets it change over. */
export function EpisodeCrewNotice({
  data: { showRecord, production, writable },
  edits,
  isWriting,
}: StepProps & { isWriting: boolean }) {
  const t = useWords();
  const { attempt, busy } = useAttempt();
  /** The crew that the episode was moved over to. */
  const [moved, setMoved] = useState<string>();
  const { format, crew: showCrew } = showRecord;
  const { crew } = production;
  if (!writable) return null;

  // Without a crew on both sides there is nothing to compare, and no offer.
  if (crew && showCrew && hasOwnCrew(showRecord, crew)) {
    const labels = crewLabels(t, format, crew, showCrew);
    const change = () =>
      attempt(async () => {
        // The show's crew name is kept from this drawing, as the labels are no longer worked out
        // once the crews agree. An edit that doesn't go through leaves the offer standing.
        const { id: productionId } = production;
        if (await edits.edit(() => ({ type: "useShowCrew", productionId }))) setMoved(labels.show);
      });
    return (
      <div className="episodeCrewNotice">
        <InfoIcon />
        <p>{t("episode:crew.made", labels)}</p>
        <Press small busy={busy} disabled={isWriting} onClick={change}>
          {t("episode:crew.use")}
        </Press>
        {isWriting && <p>{t("episode:crew.wait")}</p>}
      </div>
    );
  }
  return (
    moved !== undefined && (
      <div className="episodeCrewNotice" role="status">
        <InfoIcon />
        <p>{t("episode:crew.used", { name: moved })}</p>
      </div>
    )
  );
}
