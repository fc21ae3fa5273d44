/*
 * Stands in for the film with an empty frame in the show's format and the number of shots. An
 * upright frame is set by its height of 132, any other by its width of 200.
 */
import type { FormatId } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import { FrameBox } from "../ui/FrameBox.tsx";
import "./FilmEmpty.css";

/** In place of the film while no shot has a picture. */
export function FilmEmpty({ shots, format }: { shots: number; format: FormatId }) {
  const t = useWords();
  return (
    <div className="filmEmpty">
      <FrameBox
        format={format}
        style={isUpright(format) ? { width: "auto", height: 132 } : { width: 200 }}
        aria-hidden
      />
      <h2>{t("episode:film.emptyTitle")}</h2>
      <p>{t("episode:film.emptySentence", { count: shots })}</p>
    </div>
  );
}
