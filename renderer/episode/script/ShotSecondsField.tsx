import { type KeyboardEvent, memo, useId, useState } from "react";
import { useWords } from "../../app/words.ts";
import { Field } from "../../ui/Field.tsx";
import { keyOf } from "../../ui/keys.ts";
import { formatNumber } from "../../ui/money.ts";
import type { ShotField } from "./shotEdits.ts";
import { holdSeconds, LEAST_SECONDS, MOST_SECONDS, parseShotSeconds } from "./shotSeconds.ts";
import "./ShotSecondsField.css";

export const ShotSecondsField = memo(function ShotSecondsField({ writable, ...props }: ShotField) {
  const t = useWords();
  if (writable) return <WrittenSeconds {...props} />;
  const seconds = t("episode:units.sec", { n: formatNumber(props.shot.durationSec) });
  return <span className="shotSecondsField">{seconds}</span>;
});

const STEPS = new Map([
  ["ArrowUp", 0.5],
  ["ArrowDown", -0.5],
]);

function WrittenSeconds({ shot: { durationSec }, n, edits }: Omit<ShotField, "writable">) {
  const t = useWords();
  const id = useId();
  const [typed, setTyped] = useState<string>();
  const shown = typed ?? formatNumber(durationSec);

  async function leave(): Promise<void> {
    const seconds = parseShotSeconds(shown);
    if (typed === undefined || seconds === null || seconds === durationSec) {
      setTyped(undefined);
      return;
    }
    await edits.change(() => ({ durationSec: seconds }));
    // What was typed since then stays.
    setTyped((now) => (now === typed ? undefined : now));
  }

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    const key = keyOf(event);
    const step = STEPS.get(key);
    if (key === "Enter") event.currentTarget.blur();
    else if (key === "Escape") setTyped(undefined);
    else if (step) {
      const next = holdSeconds((parseShotSeconds(shown) ?? durationSec) + step);
      setTyped(formatNumber(next));
    } else return;
    event.preventDefault();
    event.stopPropagation();
  }

  return (
    <label className="shotSecondsField" htmlFor={id}>
      <Field
        id={id}
        inPlace
        className="shotSecondsField-number"
        role="spinbutton"
        aria-label={t("episode:script.seconds", { n })}
        aria-valuemin={LEAST_SECONDS}
        aria-valuemax={MOST_SECONDS}
        aria-valuenow={durationSec}
        inputMode="decimal"
        value={shown}
        onChange={(event) => setTyped(event.currentTarget.value)}
        onFocus={(event) => event.currentTarget.select()}
        onBlur={leave}
        onKeyDown={onKeyDown}
      />
      <span aria-hidden>{t("episode:units.s")}</span>
    </label>
  );
}
