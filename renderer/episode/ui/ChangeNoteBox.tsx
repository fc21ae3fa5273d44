import { type KeyboardEvent, useId, useState } from "react";
import type { Take } from "../../../shared/records.ts";
import { NOTE_MAX } from "../../takes/requests/notes.ts";
import { TextArea } from "../../ui/Field.tsx";
import { keyOf } from "../../ui/keys.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { CeilingNotice } from "./CeilingNotice.tsx";
import { RunningTakeStatus } from "./RunningTakeStatus.tsx";
import "./ChangeNoteBox.css";

export interface ChangeNote {
  label: string;
  placeholder: string;
  /** The words of its press, and what it costs. */
  press: string;
  usd: number | null | undefined;
  disabled: boolean;
  /** The take of the slot that is being made. */
  running: Take | undefined;
  onSend(note: string): void;
  /** Where the press would pass it. */
  ceiling?: { usd: number; change(): void } | undefined;
  hint?: string;
}

/** What the next take should do otherwise. The words stay until their take is on its way. */
export function ChangeNoteBox({
  label,
  placeholder,
  press,
  usd,
  disabled,
  running,
  onSend,
  ceiling,
  hint,
}: ChangeNote) {
  const [fieldId, belowId] = [useId(), useId()];
  const [note, setNote] = useState("");
  const [made, setMade] = useState(running?.id);
  if (running?.id !== made) {
    setMade(running?.id);
    if (running) setNote("");
  }
  const isBlank = note.trim() === "";
  const canSend = !disabled && !isBlank && !running;
  const isBelow = ceiling !== undefined || hint !== undefined;

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>): void {
    const key = keyOf(event);
    if (key === "Mod+Enter") {
      event.preventDefault();
      if (canSend && typeof usd === "number") onSend(note);
    } else if (key === "Escape" && note !== "") {
      // The sheet around it stays open.
      event.preventDefault();
      event.stopPropagation();
      event.currentTarget.blur();
    }
  }

  return (
    <div className="changeNoteBox">
      <label htmlFor={fieldId}>{label}</label>
      <TextArea
        id={fieldId}
        rows={2}
        maxLength={NOTE_MAX}
        spellCheck
        placeholder={placeholder}
        value={note}
        aria-describedby={isBelow ? belowId : undefined}
        onChange={(event) => setNote(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      <div className="changeNoteBox-press">
        {running ? (
          <RunningTakeStatus take={running} />
        ) : (
          <PricedButton
            usd={usd}
            disabled={disabled || isBlank}
            aria-describedby={ceiling && belowId}
            onPress={() => canSend && onSend(note)}
          >
            {press}
          </PricedButton>
        )}
      </div>
      {ceiling ? (
        <CeilingNotice id={belowId} ceiling={ceiling.usd} onChange={ceiling.change} />
      ) : (
        hint && <p id={belowId}>{hint}</p>
      )}
    </div>
  );
}
