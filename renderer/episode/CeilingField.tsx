/*
 * Draws a text field in place of a ceiling and turns what was typed into one call of onDone. Enter
 * and leaving the field hand over the text, Escape hands over the text it started with, and end
 * sorts these into an amount, null or no change.
 */
import { useRef, useState } from "react";
import { useToast } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Field } from "../ui/Field.tsx";
import { keyOf } from "../ui/keys.ts";
import { ceilingOf } from "./rules/ceilingText.ts";
import "./CeilingField.css";

/** A ceiling while it is written. It ends once: with an amount, with null for none, or with nothing for no change. */
export function CeilingField({
  ceiling,
  onDone,
}: {
  ceiling: number | undefined;
  onDone(ceiling: number | null | undefined): void;
}) {
  const t = useWords();
  const toast = useToast();
  const [start] = useState(ceiling === undefined ? "" : String(ceiling));
  const [text, setText] = useState(start);
  // A ref, as a blur can follow Enter or Escape before the next drawing, and state would still say
  // false there.
  const isOver = useRef(false);
  function end(left: string): void {
    if (isOver.current) return;
    isOver.current = true;
    const now = ceiling ?? null;
    const written = left === start ? now : ceilingOf(left);
    if (written === undefined) toast(t("episode:meter.ceilingUnread"), "error");
    onDone(written === now ? undefined : written);
  }
  return (
    <span className="ceilingField">
      <span aria-hidden>{t("episode:meter.ceiling")}</span>
      <Field
        ref={selectAll}
        aria-label={t("episode:meter.ceilingField")}
        inputMode="decimal"
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
        onBlur={() => end(text)}
        onKeyDown={(event) => {
          const key = keyOf(event);
          if (key !== "Enter" && key !== "Escape") return;
          event.preventDefault();
          event.stopPropagation();
          end(key === "Enter" ? text : start);
        }}
      />
    </span>
  );
}

/**
 * It stands outside the component to stay the same function: React calls a new ref function after
 * each drawing, which would select the text again at every key.
 */
const selectAll = (field: HTMLInputElement | null): void => {
  field?.focus();
  field?.select();
};
