/*
 * Shows the show's plan growing while the writer works. The text received so far is subscribed to
 * and turned into a preview on each render, so title, logline, entries and names fill in as they
 * can be read from it, with waiting words until then. A caret entry marks where the next plan
 * entry will come, and a layout effect keeps it in view for a reader who is following along.
 */
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef } from "react";
import type { Show } from "../../shared/records.ts";
import { inRoom } from "../app/marks.ts";
import { useWords } from "../app/words.ts";
import { Alive } from "../ui/Alive.tsx";
import { DOT_SEPARATOR } from "../ui/dots.ts";
import { ElapsedClock } from "../ui/ElapsedClock.tsx";
import { formatNumber } from "../ui/money.ts";
import { showDraftPreview } from "./rules/draftPreview.ts";
import { ShowSource } from "./ShowSource.tsx";
import { writtenText } from "./state/writerRun.ts";
import "./ShowWritingView.css";

/** In place of the show page while its plan is written: what the writer has so far. */
export function ShowWritingView({
  show,
  since,
  isThinking,
}: {
  show: Show;
  /**
   * Milliseconds since the epoch; the clock is given it as an ISO string.
   */
  since: number;
  isThinking: boolean;
}) {
  const t = useWords();
  // Before the preview can tell which part is being written, `at` counts as the plan, so the caret
  // is there from the start.
  const { title, logline, beats, cast, places, at = "plan" } = showDraftPreview(writtenText.use());
  const isFilm = show.format === "film";
  const count = beats.length;
  // The caret is the last item of the list and exists only while the plan is being written.
  // Afterwards the ref is null and the effect below does nothing.
  const caret = useRef<HTMLLIElement>(null);
  // Whoever watches the writer goes on watching. Whoever scrolled away to read is left there.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another entry moves the writer on.
  useLayoutEffect(() => {
    // The item before the caret is the newest entry. In a window 800 pixels high, an entry whose
    // top is at 780 is still in view, so the caret is brought in; at 900 the reader is elsewhere
    // and nothing moves. With no entries yet there is no such item. "nearest" scrolls no further
    // than needed.
    const written = caret.current?.previousElementSibling?.getBoundingClientRect();
    if (written && written.top > 0 && written.top < innerHeight) {
      caret.current?.scrollIntoView({ block: "nearest" });
    }
  }, [count]);
  const number = isFilm ? "show:plan.scene" : "show:plan.beat";
  // Sets the width for the numbers by a label with two figures, so that the column need not grow
  // when the tenth entry arrives. A label of seven characters gives "7ch". The added type is
  // needed because `CSSProperties` does not know custom properties.
  const twoFigures: CSSProperties & Record<"--number", string> = {
    "--number": `${t(number, { n: 10 }).length}ch`,
  };
  return (
    <div className="showWriting" {...inRoom("show")}>
      <div className="showWriting-scroll" aria-live="polite">
        <p className="showWriting-now">
          <Alive />
          {t("show:writing.show")}
          <ElapsedClock since={new Date(since).toISOString()} />
        </p>
        <h1 className={title ? undefined : "showWriting-coming"}>
          {title || t("show:writing.titleWaits")}
        </h1>
        <p className={logline ? "showWriting-logline" : "showWriting-logline showWriting-coming"}>
          {logline || (isThinking && t("show:writing.thinking"))}
        </p>
        {show.pasted ? (
          <p className="showWriting-script">{show.idea.trim()}</p>
        ) : (
          <ShowSource show={show} />
        )}
        <div className="showWriting-lists">
          <section>
            <h2>{t(isFilm ? "show:writing.scenes" : "show:writing.beats", { count })}</h2>
            <ol className="paper" style={twoFigures}>
              {beats.map((beat, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: an entry is its number.
                <li key={place}>
                  <span>{t(number, { n: place + 1 })}</span>
                  {beat}
                </li>
              ))}
              {at === "plan" && (
                <li aria-hidden ref={caret}>
                  <span>{t(number, { n: count + 1 })}</span>
                  <b>
                    <i />
                  </b>
                </li>
              )}
            </ol>
          </section>
          <div className="showWriting-names">
            <Names title={t("show:writing.cast")} names={cast}>
              {t("show:cast.intro")}
            </Names>
            <Names title={t("show:writing.places")} names={places}>
              {t("show:places.intro")}
            </Names>
          </div>
        </div>
      </div>
      <footer className="showWriting-foot">
        <p>{t(isFilm ? "show:new.lineFilm" : "show:new.line")}</p>
      </footer>
    </div>
  );
}

/**
 * The count joins the heading from the first name on, so an empty list shows no zero. The
 * introduction stays whether or not there are names.
 */
const Names = ({
  title,
  names,
  children,
}: {
  title: string;
  names: readonly string[];
  children: ReactNode;
}) => (
  <section>
    <h2>
      {title}
      {names.length > 0 && `${DOT_SEPARATOR}${formatNumber(names.length)}`}
    </h2>
    <p>{children}</p>
    <ul>
      {names.map((name, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may have the same name.
        <li key={place}>{name}</li>
      ))}
    </ul>
  </section>
);
