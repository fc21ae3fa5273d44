/*
 * Draws the heading above a scene's first shot, with number, place, time and title. The length is
 * summed from the shots themselves, not read from the scene's planned seconds.
 */
import type { Sequence, ShowPlace } from "../../../shared/records.ts";
import { secondsOf } from "../../../shared/show/scenes.ts";
import { useWords } from "../../app/words.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { formatNumber } from "../../ui/money.ts";
import "./SceneHead.css";

/** Where a film's scene begins in its script. */
export function SceneHead({
  n,
  scene: { title, place, time, shots },
  places,
}: {
  n: number;
  scene: Sequence;
  places: readonly ShowPlace[];
}) {
  const t = useWords();
  // Undefined when the show has no place with this id; the heading then goes without a name.
  const where = places.find(({ id }) => id === place)?.name;
  return (
    <header className="sceneHead">
      <p>{joinWithDots([t("episode:script.scene", { n }), where, time])}</p>
      <h2>{title}</h2>
      <span>{t("episode:units.sec", { n: formatNumber(secondsOf(shots)) })}</span>
    </header>
  );
}
