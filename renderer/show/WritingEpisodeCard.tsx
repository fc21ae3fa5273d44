/*
 * Draws the card of an episode while its text is still arriving. It subscribes to the writer's
 * text and rereads the preview from it on each render, so the shot count, title and last words
 * move on without any state here.
 */
import type { FormatId } from "../../shared/records.ts";
import { useWords } from "../app/words.ts";
import { Alive } from "../ui/Alive.tsx";
import { ElapsedClock } from "../ui/ElapsedClock.tsx";
import { episodeDraftPreview } from "./rules/draftPreview.ts";
import { writtenText } from "./state/writerRun.ts";
import "./EpisodeCard.css";
import "./WritingEpisodeCard.css";

/** The episode that is being written, as far as it is. */
export function WritingEpisodeCard({
  n,
  format,
  since,
  isThinking,
}: {
  n: number;
  format: FormatId;
  since: number;
  isThinking: boolean;
}) {
  const t = useWords();
  // `last` has no value until there is something to quote, and then an empty line stands in its
  // place. The thinking words show only while no shot is written: with one shot, `last` is shown
  // even if the writer is thinking.
  const { title, shots, last = "" } = episodeDraftPreview(writtenText.use());
  const isFilm = format === "film";
  return (
    <div className={`episodeCard episodeCard-${format}`}>
      <span className="episodeCard-frame episodeCard-empty writingEpisodeCard-frame">
        <span>
          <Alive />
          {t("show:writing.shots", { count: shots })}
          <ElapsedClock since={new Date(since).toISOString()} />
        </span>
      </span>
      <span className="episodeCard-words">
        <span className="episodeCard-facts">
          {t(isFilm ? "show:episodes.film" : "show:episodes.episode", { n })}
        </span>
        <b role="status" className={title ? undefined : "writingEpisodeCard-coming"}>
          {title || t(isFilm ? "show:episodes.writingFilm" : "show:episodes.writing", { n })}
        </b>
        <span className="episodeCard-logline writingEpisodeCard-last">
          {isThinking && shots === 0 ? t("show:writing.thinking") : last}
        </span>
      </span>
    </div>
  );
}
