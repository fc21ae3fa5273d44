import { type ComponentProps, type KeyboardEvent, type ReactNode, useId, useState } from "react";
import type { Take } from "../../../shared/records.ts";
import { NOTE_MAX } from "../../takes/requests/notes.ts";
import { TextArea } from "../../ui/Field.tsx";
import { keyOf } from "../../ui/keys.ts";

/** The creator's words for the next take. They stay until one is on its way. */
export function useNote(running: Take | undefined): [string, (note: string) => void] {
  const [note, setNote] = useState("");
  const [made, setMade] = useState(running?.id);
  if (running?.id !== made) {
    setMade(running?.id);
    if (running) setNote("");
  }
  return [note, setNote];
}

interface NoteFieldProps extends Omit<ComponentProps<"textarea">, "value" | "onChange"> {
  label: ReactNode;
  note: string;
  onNote(note: string): void;
  /** By its key, instead of the press beside it. */
  onSend(): void;
}

export function NoteField({ label, note, onNote, onSend, ...attributes }: NoteFieldProps) {
  const id = useId();

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>): void {
    const key = keyOf(event);
    if (key === "Mod+Enter") {
      event.preventDefault();
      onSend();
    } else if (key === "Escape" && note !== "") {
      // What lies around it stays open.
      event.preventDefault();
      event.stopPropagation();
      event.currentTarget.blur();
    }
  }

  return (
    <>
      <label htmlFor={id}>{label}</label>
      <TextArea
        spellCheck
        {...attributes}
        id={id}
        maxLength={NOTE_MAX}
        value={note}
        onChange={(event) => onNote(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
    </>
  );
}
