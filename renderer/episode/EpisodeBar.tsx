/*
 * Lays out the head of an episode in three groups: way back and title, tabs, then money and Undo.
 * The tabs, the meter and the outer ends come ready-made from the page. The bar itself works out
 * only the titles, the number of shots, the length and whether Undo is there.
 */
import type { ReactNode } from "react";
import { useWords } from "../app/words.ts";
import { DOT_SEPARATOR, tidyDots } from "../ui/dots.ts";
import { IconButton } from "../ui/IconButton.tsx";
import { BackIcon, UndoIcon } from "../ui/icons.ts";
import { KeyCap } from "../ui/KeyCap.tsx";
import { Press } from "../ui/Press.tsx";
import { showTitleText } from "../ui/wording/shows.ts";
import { useCutLength } from "./state/cutLength.ts";
import type { StepProps } from "./stepProps.ts";
import "./EpisodeBar.css";

/**
 * Only shown, in the tooltip and on the key cap: no key is listened for here. The
 * aria-keyshortcuts below spells the same keys in its own form, so the two change together.
 */
const UNDO_SHORTCUT = "⌘Z";

/** Above an episode: the way back, what it is, its steps, its money, and Undo. It moves the window. */
export function EpisodeBar({
  data,
  edits,
  isWriting,
  onBack,
  start,
  end,
  tabs,
  meter,
}: StepProps & {
  /**
   * While it is true, Undo keeps its place but is disabled, and its tooltip says to wait.
   */
  isWriting: boolean;
  onBack(): void;
  start: ReactNode;
  end: ReactNode;
  tabs: ReactNode;
  meter: ReactNode;
}) {
  const t = useWords();
  const { show, production, n, shots, writable } = data;
  // In seconds, with fractions. It is rounded only for the text: 41.2 reads as 41.
  const length = useCutLength(data);
  const showTitle = showTitleText(show);
  // A film has no episode number, so its heading is the bare title. A film called as its show is
  // has just the count of shots and the length below it.
  const isFilm = show.format === "film";
  const { title } = production;
  // A film is mostly called as its show is.
  const namesShow = !isFilm || title !== showTitle;
  // It is the label, part of the tooltip and the visible text. As the aria-label it keeps the key
  // cap out of the button's name.
  const undo = t("episode:undo.press");
  return (
    <header className="episodeBar">
      <div>
        <div className="episodeBar-start">
          {start}
          <IconButton label={t("episode:bar.back", { title: showTitle })} onClick={onBack}>
            <BackIcon />
          </IconButton>
          <div className="episodeBar-title">
            <h1 title={title}>
              {isFilm ? (
                title
              ) : (
                <>
                  <span className="episodeBar-wide">{t("episode:head.title", { n, title })}</span>
                  <span className="episodeBar-narrow">{title}</span>
                </>
              )}
            </h1>
            <p>
              {namesShow && <span className="episodeBar-wide">{showTitle}</span>}
              {!isFilm && (
                <span className="episodeBar-narrow">{t("episode:head.episode", { n })}</span>
              )}
              {namesShow && (
                <span className={isFilm ? "episodeBar-wide" : undefined}>{DOT_SEPARATOR}</span>
              )}
              <span>
                {tidyDots(
                  t("episode:head.kicker", {
                    count: shots.length,
                    length: t("episode:units.sec", { n: Math.round(length) }),
                  }),
                )}
              </span>
            </p>
          </div>
        </div>
        {tabs}
        <div className="episodeBar-end">
          {meter}
          {edits.canUndo && writable && (
            <Press
              look="quiet"
              className="episodeBar-undo"
              aria-label={undo}
              aria-keyshortcuts="Meta+Z"
              title={isWriting ? t("episode:crew.wait") : `${undo} ${UNDO_SHORTCUT}`}
              disabled={isWriting}
              onClick={() => edits.undo()}
            >
              <UndoIcon />
              <span className="episodeBar-wide">{undo}</span>
              <span className="episodeBar-wide">
                <KeyCap keys={UNDO_SHORTCUT} />
              </span>
            </Press>
          )}
          {end}
        </div>
      </div>
    </header>
  );
}
