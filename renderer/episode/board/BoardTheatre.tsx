import { type KeyboardEvent, useId } from "react";
import { burnsCaptions } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import { isFocusLost } from "../../ui/focus.ts";
import { keyOf } from "../../ui/keys.ts";
import { Press } from "../../ui/Press.tsx";
import { SectionHeading } from "../../ui/SectionHeading.tsx";
import type { EpisodeData } from "../state/data.ts";
import type { RenderState } from "../state/render.ts";
import { ProgressBar } from "../ui/ProgressBar.tsx";
import { VideoPlayer } from "../ui/VideoPlayer.tsx";
import "./BoardTheatre.css";

/** The press that opened it may be gone. Its Escape is heard from here. */
const focusIfLost = (press: HTMLElement | null): void => {
  if (isFocusLost()) press?.focus({ preventScroll: true });
};

/** The board as a movie: its pictures for their seconds, with the lines over them. */
export function BoardTheatre({
  data: { n, show, production },
  movie: { running, done, path, version, current },
  onPlayAgain,
  onClose,
}: {
  data: EpisodeData;
  movie: RenderState;
  /** Where no other press puts it together anew. */
  onPlayAgain: (() => void) | undefined;
  onClose(): void;
}) {
  const t = useWords();
  const titleId = useId();

  function onKeyDown(event: KeyboardEvent): void {
    if (event.defaultPrevented || keyOf(event) !== "Escape") return;
    event.preventDefault();
    onClose();
  }

  return (
    <section className="boardTheatre" aria-labelledby={titleId} onKeyDown={onKeyDown}>
      <SectionHeading
        id={titleId}
        title={t("episode:board.animatic")}
        intro={t(
          burnsCaptions(show, production)
            ? "episode:board.animaticCaptioned"
            : "episode:board.animaticSentence",
        )}
        right={
          <div className="boardTheatre-presses">
            {onPlayAgain && (
              <Press busy={running} onClick={onPlayAgain}>
                {t("episode:board.playAgain")}
              </Press>
            )}
            <Press ref={focusIfLost} onClick={onClose}>
              {t("episode:board.toPictures")}
            </Press>
          </div>
        }
      />
      {path && !running && !current && (
        <p className="boardTheatre-behind">{t("episode:board.behind")}</p>
      )}
      <div className="boardTheatre-screen">
        {running ? (
          <ProgressBar words={t("episode:board.rendering")} done={done} />
        ) : path ? (
          <VideoPlayer
            path={path}
            version={version}
            format={show.format}
            label={t("episode:board.animaticOf", { n })}
            autoPlay
          />
        ) : (
          <p>{t("episode:board.notPlayed")}</p>
        )}
      </div>
    </section>
  );
}
