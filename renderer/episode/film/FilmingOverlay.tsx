/*
 * Tells how the filming of a shot stands, over its picture. A reason for a pause takes the place
 * of the usual hint, so the two don't show together, and the press for going on appears only when
 * the parent passes onNext.
 */
import type { Take } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { Press } from "../../ui/Press.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { pausedWhy } from "../ui/takeWords.ts";
import "./FilmingOverlay.css";

/** Over the picture that a shot's first clip is being filmed from. */
export function FilmingOverlay({
  n,
  take,
  onNext,
}: {
  n: number;
  take: Take;
  onNext: (() => void) | undefined;
}) {
  const t = useWords();
  return (
    <div className="filmingOverlay">
      <b>{t("episode:film.filmingShot", { n })}</b>
      <RunningTakeStatus take={take} />
      <p>{pausedWhy(take, Date.now()) ?? t("episode:film.filmingHint")}</p>
      {onNext && (
        <Press small onClick={onNext}>
          {t("episode:film.directNext")}
        </Press>
      )}
    </div>
  );
}
