/*
 * Shows a number in a text field between two step buttons. While someone types, a local draft
 * stands in for the value; leaving the field drops the draft and reports the number if it changed.
 * Steps go straight to the caller, which works out the new value and passes it back in.
 */
import { type FocusEvent, type KeyboardEvent, useState } from "react";
import { currentLanguage, useWords } from "../../app/words.ts";
import { keyOf } from "../../ui/keys.ts";
import { Stepper } from "../../ui/Stepper.tsx";
import { typedNumber } from "../rules/typedNumber.ts";

/** A number of seconds or frames, to step frame by frame or to type. */
export function FrameStepField({
  label,
  value,
  unit,
  onStep,
  onType,
  min = 0,
}: {
  label: string;
  value: number;
  unit: "sec" | "frames";
  onStep(step: 1 | -1): void;
  onType(value: number): void;
  /**
   * Only tells the stepper when the value is at its least. A typed number is not held to it here.
   */
  min?: number;
}) {
  const t = useWords();
  // Undefined means that nobody is typing. An emptied field is still a draft, which is why the
  // input falls back with ?? and not with ||.
  const [typed, setTyped] = useState<string>();
  const shown = unit === "sec" ? hundredths(value) : String(Math.round(value));

  function leave({ currentTarget }: FocusEvent<HTMLInputElement>): void {
    setTyped(undefined);
    const number = typedNumber(currentTarget.value);
    // Text equal to what was shown is not reported, because that is rounded: 1.2345 shows as 1.23
    // in English, and merely passing through the field would otherwise write 1.23 back.
    if (number !== null && currentTarget.value.trim() !== shown) onType(number);
  }
  function onKeyDown(event: KeyboardEvent<HTMLInputElement>): void {
    const key = keyOf(event);
    if (key !== "Enter" && key !== "Escape") return;
    event.preventDefault();
    // Escape puts the shown value back and keeps the focus, so a later blur finds nothing new.
    // Enter saves by blurring, which runs leave.
    if (key === "Escape") setTyped(undefined);
    else event.currentTarget.blur();
  }

  return (
    <>
      <span aria-hidden>{label}</span>
      <span className="shotControls-value">
        <Stepper
          label={label}
          less={t("episode:cut.frameBack", { what: label })}
          more={t("episode:cut.frameOn", { what: label })}
          onStep={onStep}
          atLeast={value <= min}
        >
          <input
            aria-label={label}
            inputMode="decimal"
            value={typed ?? shown}
            onChange={({ currentTarget }) => setTyped(currentTarget.value)}
            onBlur={leave}
            onKeyDown={onKeyDown}
          />
        </Stepper>
        <small>{t(unit === "sec" ? "episode:units.s" : "episode:units.frames")}</small>
      </span>
    </>
  );
}

/**
 * Uses the language's decimal mark but no grouping, so 1234.5 reads 1234.50 in English. The same
 * text is what leave parses again.
 */
const hundredths = (sec: number): string =>
  new Intl.NumberFormat(currentLanguage(), {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
    useGrouping: false,
  }).format(sec);
