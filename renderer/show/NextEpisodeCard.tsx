/*
 * Draws the card for an episode that has no script yet, from its beat in the plan. Where the plan
 * has no beat or a blank title, the episode's number, or the word for a film, takes the place of
 * the title.
 */
import type { FormatId, PlanBeat } from "../../shared/records.ts";
import { useWords } from "../app/words.ts";
import { joinWithDots } from "../ui/dots.ts";
import { FormatGlyph } from "../ui/FormatGlyph.tsx";
import "./EpisodeCard.css";
import "./NextEpisodeCard.css";

/** The episode that is written next, as the plan tells it. */
export function NextEpisodeCard({
  n,
  format,
  beat,
}: {
  n: number;
  format: FormatId;
  beat: PlanBeat | undefined;
}) {
  const t = useWords();
  const what = t(format === "film" ? "show:episodes.film" : "show:episodes.episode", { n });
  const title = beat?.title.trim();
  // A missing beat and an empty summary differ: without a beat for episode 3 the card shows the
  // line for writing it, while a beat with a blank summary shows no text.
  const summary = beat ? beat.summary.trim() : t("show:next.writeLine", { n });
  return (
    <div className={`episodeCard episodeCard-${format}`}>
      <span className="episodeCard-frame episodeCard-empty nextEpisodeCard-frame">
        <FormatGlyph format={format} size={format === "vertical" ? 36 : 22} />
        {t("show:episodes.nextToWrite")}
      </span>
      <span className="episodeCard-words">
        <span className="episodeCard-facts">
          {joinWithDots([what, title && t("show:episodes.inPlan")])}
        </span>
        <b>{title || what}</b>
        {summary && <span className="episodeCard-logline nextEpisodeCard-summary">{summary}</span>}
      </span>
    </div>
  );
}
