/*
 * Draws one episode as a single large button with its pictures, facts, title and progress. `memo`
 * asks `same` whether the props changed, in place of React's shallow comparison, so a parent that
 * builds new but equal arrays need not cause a new render. The length comes from a hook inside the
 * card and can change without the props.
 */
import { memo, useId } from "react";
import type { FormatId, Show } from "../../shared/records.ts";
import { same } from "../../shared/values.ts";
import { useWords } from "../app/words.ts";
import { useCutLength } from "../episode/state/cutLength.ts";
import { episodeKey } from "../episode/state/episodeStore.ts";
import { DOT_SEPARATOR } from "../ui/dots.ts";
import { FormatGlyph } from "../ui/FormatGlyph.tsx";
import { formatPriceUsd } from "../ui/money.ts";
import { StepTrack } from "../ui/StepTrack.tsx";
import { Thumbnail } from "../ui/Thumbnail.tsx";
import { lengthWords } from "../ui/wording/shows.ts";
import { type Episode, episodeStepOf } from "./rules/acts.ts";
import { picturesOnCard } from "./rules/cardPictures.ts";
import "./EpisodeCard.css";

/** Opens an episode, and tells how far it is. */
export const EpisodeCard = memo(function EpisodeCard({
  root,
  show,
  production,
  pictures,
  spentUsd,
  onOpen,
}: {
  /** The folder that holds it. */
  root: string;
  show: Show;
  production: Episode;
  pictures: readonly string[];
  spentUsd: number;
  onOpen(productionId: string): void;
}) {
  const t = useWords();
  // The button's `aria-label` takes the place of the text inside it for a screen reader. Length,
  // spending and progress would go unheard, so their elements carry these ids and
  // `aria-describedby` points to both.
  const [trackId, figuresId] = [useId(), useId()];
  const { format } = show;
  const { id, episode: n, title, logline } = production;
  const what = t(format === "film" ? "show:episodes.film" : "show:episodes.episode", { n });
  // The key joins the folder and the production. A length of 0 means there is none to tell, and
  // the card shows a dash in its place.
  const seconds = useCutLength({ key: episodeKey({ root }, id), show, production });
  const spent = formatPriceUsd(spentUsd);
  return (
    <button
      type="button"
      className={`episodeCard episodeCard-${format}`}
      aria-label={t("show:episodes.open", { what, title })}
      aria-describedby={`${trackId} ${figuresId}`}
      onClick={() => onOpen(id)}
    >
      <Pictures pictures={pictures} format={format} />
      <span className="episodeCard-words">
        <span className="episodeCard-facts">
          {what}
          <span
            className="price"
            id={figuresId}
            title={t("show:episodes.spent", { amount: spent })}
          >
            {seconds > 0 ? lengthWords(seconds) : "—"}
            {DOT_SEPARATOR}
            {spent}
          </span>
        </span>
        <b>{title}</b>
        {logline.trim() && <span className="episodeCard-logline">{logline}</span>}
        <StepTrack step={episodeStepOf(production)} id={trackId} />
      </span>
    </button>
  );
}, same);

/**
 * Has two forms: a glyph with words when there is no picture at all, and otherwise a fixed grid.
 */
function Pictures({ pictures, format }: { pictures: readonly string[]; format: FormatId }) {
  const t = useWords();
  if (pictures.length === 0) {
    return (
      <span className="episodeCard-frame episodeCard-empty">
        <FormatGlyph format={format} size={format === "vertical" ? 36 : 22} />
        {t("show:episodes.noPictures")}
      </span>
    );
  }
  // The number of cells depends on the format, not on how many pictures there are. If the format
  // has three cells and two pictures are passed, the third `Thumbnail` gets an undefined path and
  // still holds its place.
  return (
    <span className="episodeCard-frame">
      {Array.from({ length: picturesOnCard(format) }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place.
        <Thumbnail key={place} path={pictures[place]} />
      ))}
    </span>
  );
}
