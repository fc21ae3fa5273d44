import type { Take } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { pausedWhy } from "../ui/takeWords.ts";
import "./FilmingAgainBanner.css";

/** Over a clip that can be played while its shot is filmed again. */
export function FilmingAgainBanner({ take }: { take: Take }) {
  const t = useWords();
  const why = pausedWhy(take, Date.now());
  return (
    <div className="filmingAgainBanner">
      {t("episode:film.filmingAgain")}
      <RunningTakeStatus take={take} />
      {why && <p>{why}</p>}
    </div>
  );
}
