import { useEffect, useRef, useState } from "react";
import { useWords } from "../../app/words.ts";
import { Slider } from "../../ui/Slider.tsx";

/** A level from 0 to 1. It is written once it is let go, and stays there until the records tell of another one. */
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
  const [dragged, setDragged] = useState<number>();
  const [sent, setSent] = useState<number>();
  const writes = useRef({ underWay: 0, latest: 0 });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another value of the records takes the place of what was sent.
  useEffect(() => {
    if (writes.current.underWay === 0) setSent(undefined);
  }, [value]);

  async function commit(): Promise<void> {
    setDragged(undefined);
    if (dragged === undefined || dragged === sent) return;
    setSent(dragged);
    writes.current.underWay += 1;
    writes.current.latest += 1;
    const write = writes.current.latest;
    try {
      await onLevel(dragged);
    } catch {
      if (write === writes.current.latest) setSent(undefined);
    } finally {
      writes.current.underWay -= 1;
    }
  }

  const percent = Math.round(100 * (dragged ?? sent ?? value));
  return (
    <Slider
      label={label}
      shown={t("episode:cut.percent", { n: percent })}
      value={percent}
      step={5}
      disabled={!writable}
      onChange={({ currentTarget }) => setDragged(Number(currentTarget.value) / 100)}
      onPointerUp={commit}
      onKeyUp={commit}
      onBlur={commit}
    />
  );
}
