import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useId,
  useState,
} from "react";
import type { Take } from "../../../shared/records.ts";
import { NOTE_MAX } from "../../takes/requests/notes.ts";
import { TextArea } from "../../ui/Field.tsx";
import { keyOf } from "../../ui/keys.ts";

/** What was written and not sent where something else is in hand now, and the take that was the newest then. */
const unsent = new Map<string, { note: string; after: string | undefined }>();

interface KeptNote {
  /** Names whatever it is written for, in this window. */
  of: string;
  /** The newest take. Another one has made its words old. */
  after: string | undefined;
}

/** The creator's words for the next take. They stay until one is on its way; where `kept`, also when they are left. */
export function useNote(
  running: Take | undefined,
  kept?: KeptNote,
): [string, (note: string) => void] {
  const [note, setNote] = useState(() => {
    const earlier = kept && unsent.get(kept.of);
    return earlier && earlier.after === kept?.after ? earlier.note : "";
  });
  const [made, setMade] = useState(running?.id);
  if (running?.id !== made) {
    setMade(running?.id);
    if (running) setNote("");
  }
  const keptOf = kept?.of;
  useEffect(() => {
    if (running && keptOf !== undefined) unsent.delete(keptOf);
  }, [running, keptOf]);

  function write(next: string): void {
    setNote(next);
    if (kept) unsent.set(kept.of, { note: next, after: kept.after });
  }
  return [note, write];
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
