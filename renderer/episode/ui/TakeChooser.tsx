import type { FormatId, Take } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import type { FinishedTake } from "../../takes/slots.ts";
import { joinClasses } from "../../ui/classes.ts";
import { Poster } from "../../ui/Poster.tsx";
import { ChosenMark } from "./ChosenMark.tsx";
import "./TakeChooser.css";

export interface TakeChoice {
  /** Those of a slot that are finished, the newest first. */
  takes: readonly FinishedTake[];
  /** Whether the slot holds it. */
  held(take: Take): boolean;
  onChoose(take: FinishedTake): void;
  writable: boolean;
  format: FormatId;
}

/** The takes of a slot, small, where there is more than one. */
export function TakeChooser({
  takes,
  held,
  onChoose,
  writable,
  format,
  label,
  onPreview,
}: TakeChoice & {
  label: string;
  /** They are larger then. Told of the take that is pointed at or has the focus, and of none once they are left. */
  onPreview?: (take: FinishedTake | undefined) => void;
}) {
  const t = useWords();
  if (takes.length < 2) return null;
  const size = isUpright(format) ? "tall" : "wide";
  return (
    <fieldset
      className={joinClasses(
        "takeChooser",
        `takeChooser-${size}`,
        onPreview && "takeChooser-large",
      )}
      aria-label={label}
      onPointerLeave={() => onPreview?.(undefined)}
      onBlur={() => onPreview?.(undefined)}
    >
      {takes.map((take, place) => {
        const isHeld = held(take);
        const name = t("episode:takes.name", { n: takes.length - place });
        const words = t(isHeld ? "episode:takes.chosenName" : "episode:takes.choose", { name });
        return (
          <button
            key={take.id}
            type="button"
            aria-pressed={isHeld}
            aria-label={words}
            title={words}
            disabled={!writable && !isHeld}
            onClick={() => !isHeld && onChoose(take)}
            onPointerEnter={() => onPreview?.(take)}
            onFocus={() => onPreview?.(take)}
          >
            <Poster path={take.output.path} />
            {onPreview && isHeld && <ChosenMark />}
          </button>
        );
      })}
    </fieldset>
  );
}
