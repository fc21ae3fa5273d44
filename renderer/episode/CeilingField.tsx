import { useRef, useState } from "react";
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
  const [text, setText] = useState(ceiling === undefined ? "" : String(ceiling));
  const isOver = useRef(false);
  function end(written: number | null | undefined): void {
    if (isOver.current) return;
    isOver.current = true;
    onDone(written === (ceiling ?? null) ? undefined : written);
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
        onBlur={() => end(ceilingOf(text))}
        onKeyDown={(event) => {
          const key = keyOf(event);
          if (key !== "Enter" && key !== "Escape") return;
          event.preventDefault();
          event.stopPropagation();
          end(key === "Enter" ? ceilingOf(text) : undefined);
        }}
      />
    </span>
  );
}

const selectAll = (field: HTMLInputElement | null): void => {
  field?.focus();
  field?.select();
};
