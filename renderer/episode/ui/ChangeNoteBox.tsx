import { useId } from "react";
import type { Take } from "../../../shared/records.ts";
import { keepFocus } from "../../ui/focus.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { type NotePlace, useNote } from "../state/notes.ts";
import type { EpisodeMoney } from "../stepProps.ts";
import { CeilingNotice } from "./CeilingNotice.tsx";
import { NoteField } from "./NoteField.tsx";
import { RunningTakeStatus } from "./RunningTakeStatus.tsx";
import "./ChangeNoteBox.css";

export interface ChangeNote {
  label: string;
  placeholder: string;
  place: NotePlace;
  /** The words of its press, and what it costs. */
  press: string;
  usd: number | null | undefined;
  disabled: boolean;
  /** The take of the slot that is being made. */
  running: Take | undefined;
  onSend(note: string): void;
  /** Where the press would pass the episode's ceiling. */
  overCeiling?: Pick<EpisodeMoney, "ceiling" | "change"> | undefined;
  hint?: string;
}

/** What the next take should do otherwise. The words stay until their take is on its way. */
export function ChangeNoteBox({
  label,
  placeholder,
  place,
  press,
  usd,
  disabled,
  running,
  onSend,
  overCeiling,
  hint,
}: ChangeNote) {
  const belowId = useId();
  const [note, setNote] = useNote(place);
  const isBlank = note.trim() === "";
  const canSend = !disabled && !isBlank && !running;
  const isBelow = overCeiling !== undefined || hint !== undefined;

  return (
    <div className="changeNoteBox">
      <NoteField
        label={label}
        placeholder={placeholder}
        note={note}
        rows={2}
        aria-describedby={isBelow ? belowId : undefined}
        onNote={setNote}
        onSend={() => canSend && typeof usd === "number" && onSend(note)}
      />
      <div ref={keepFocus} tabIndex={-1} className="changeNoteBox-press">
        {running ? (
          <RunningTakeStatus take={running} />
        ) : (
          <PricedButton
            usd={usd}
            disabled={disabled || isBlank}
            aria-describedby={overCeiling && belowId}
            onPress={() => canSend && onSend(note)}
          >
            {press}
          </PricedButton>
        )}
      </div>
      {overCeiling ? (
        <CeilingNotice id={belowId} money={overCeiling} />
      ) : (
        hint && <p id={belowId}>{hint}</p>
      )}
    </div>
  );
}
