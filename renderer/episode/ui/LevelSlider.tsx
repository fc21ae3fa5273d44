/*
 * Shows a level as a percent slider and holds the value under the hand apart from the written one,
 * so that moving it sends nothing until letGo.
 */
import { useState } from "react";
import { useWords } from "../../app/words.ts";
import { Slider } from "../../ui/Slider.tsx";
import { useSentValue } from "../state/sentValue.ts";

/** A level from 0 to 1, which is written once it is let go. */
export function LevelSlider({
  label,
  value,
  writable,
  onLevel,
}: {
  label: string;
  value: number;
  writable: boolean;
  /** Rejects where the level was not written. */
  onLevel(value: number): Promise<void>;
}) {
  const t = useWords();
  const [level, send] = useSentValue(value, onLevel);
  const [dragged, setDragged] = useState<number>();

  // Pointer, key and blur all end here; a blur after a release finds nothing dragged, so the level
  // isn't sent twice.
  function letGo(): void {
    setDragged(undefined);
    if (dragged !== undefined) void send(dragged);
  }

  // A dragged 0 still wins over the level, and 100 * 0.55, a hair above 55, rounds to 55.
  const percent = Math.round(100 * (dragged ?? level));
  return (
    <Slider
      label={label}
      shown={t("episode:cut.percent", { n: percent })}
      value={percent}
      step={5}
      disabled={!writable}
      onChange={({ currentTarget }) => setDragged(Number(currentTarget.value) / 100)}
      onPointerUp={letGo}
      onKeyUp={letGo}
      onBlur={letGo}
    />
  );
}
