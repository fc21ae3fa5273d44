/*
 * Draws the shots being filmed as small presses, and one more press for clips that nobody has
 * watched. It keeps no state: the parent hands in the shots and the count, and gets back a shot's
 * id or the wish to watch. With nothing filming and nothing new, the box stays empty.
 */
import { useWords } from "../../app/words.ts";
import { Alive } from "../../ui/Alive.tsx";
import { ElapsedClock } from "../../ui/ElapsedClock.tsx";
import { NewDot } from "../../ui/NewDot.tsx";
import { Press } from "../../ui/Press.tsx";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { madeSince } from "../ui/takeWords.ts";
import "./FilmStatus.css";

/** More would leave no room for the step's presses. */
const MOST_SHOTS = 6;

/** What is being filmed, and what has landed and was not watched yet. */
export function FilmStatus({
  filming,
  fresh,
  onShot,
  onWatch,
}: {
  filming: readonly FilmShotFacts[];
  /** How many shots have a new clip. */
  fresh: number;
  onShot(shotId: string): void;
  onWatch(): void;
}) {
  const t = useWords();
  // Zero or less up to six shots, which hides the count. With eight filming, six get a press and
  // the count says 2.
  const more = filming.length - MOST_SHOTS;
  return (
    <div className="filmStatus">
      {filming.length > 0 && (
        <>
          <Alive />
          {t("episode:film.statusFilming")}
        </>
      )}
      {filming.slice(0, MOST_SHOTS).map(({ shot, n, running }) => {
        // Without a running take, or a start time for it, the press stands without a clock.
        const since = running && madeSince(running, Date.now());
        return (
          <Press
            key={shot.id}
            small
            aria-label={t("episode:film.goToShot", { n })}
            onClick={() => onShot(shot.id)}
          >
            {t("episode:film.shot", { n })}
            {since && <ElapsedClock since={since} />}
          </Press>
        );
      })}
      {more > 0 && <span>{t("episode:film.statusMore", { count: more })}</span>}
      {fresh > 0 && (
        <Press small onClick={onWatch}>
          <NewDot />
          {t("episode:film.watchNew", { count: fresh })}
        </Press>
      )}
    </div>
  );
}
