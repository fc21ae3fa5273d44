import type { FormatId, Take } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import type { FinishedTake } from "../../takes/slots.ts";
import { Poster } from "../../ui/Poster.tsx";
import { frameRatio } from "./frameRatio.ts";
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
}: TakeChoice & { label: string }) {
  const t = useWords();
  if (takes.length < 2) return null;
  const size = frameRatio(format) < 1 ? "tall" : "wide";
  return (
    <fieldset className={`takeChooser takeChooser-${size}`} aria-label={label}>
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
          >
            <Poster path={take.output.path} />
          </button>
        );
      })}
    </fieldset>
  );
}
