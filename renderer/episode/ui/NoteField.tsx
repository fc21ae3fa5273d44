import { type ComponentProps, type KeyboardEvent, type ReactNode, useId } from "react";
import { NOTE_MAX } from "../../takes/requests/notes.ts";
import { TextArea } from "../../ui/Field.tsx";
import { keyOf } from "../../ui/keys.ts";

interface NoteFieldProps extends Omit<ComponentProps<"textarea">, "value" | "onChange"> {
  label: ReactNode;
  note: string;
  onNote(note: string): void;
  /** By its key, instead of the press beside it. */
  onSend(): void;
}

/** The creator's words for the next take. */
export function NoteField({ label, note, onNote, onSend, ...attributes }: NoteFieldProps) {
  const id = useId();

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>): void {
    const key = keyOf(event);
    if (key === "Mod+Enter") {
      event.preventDefault();
      // One that is held down would pay again for what failed at once.
      if (!event.repeat) onSend();
    } else if (key === "Escape" && note.trim() !== "") {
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
