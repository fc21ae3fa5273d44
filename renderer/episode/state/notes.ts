import type { Take } from "../../../shared/records.ts";
import { begunText, keepText, placeNow, settleText, useBegunText } from "../../app/begunTexts.ts";
import type { SlotKey } from "../../takes/slots.ts";

/** What the creator wrote for a next take or a rewrite and has not sent yet: it stays, whatever they look at meanwhile. */

export interface NotePlace {
  productionId: string;
  /** The next take of a slot, or the rewrite of a shot or of the whole episode. */
  of: SlotKey | `rewrite:${string}` | "rewrite";
  /** The slot's, whatever became of it. Once there is another one, the words were for that, or are old. */
  newest?: Take | undefined;
}

type Place = ReturnType<typeof placeNow>;

const notePlace = ({ productionId, of }: NotePlace): Place => placeNow(["note", productionId, of]);

/** The newest takes of the slots whose next one is being sent, by the places of their notes. */
const sending = new Map<string, Take | undefined>();

const keyOf = ({ root, at }: Place): string => [root, ...at].join("\n");

/** The window has a take before its press is answered. Until then what is written goes on from the words that are there. */
export function noteNow(of: NotePlace): string {
  const place = notePlace(of);
  const note = begunText(place);
  const key = keyOf(place);
  const isCurrent =
    note?.seen === of.newest?.id || (sending.has(key) && note?.seen === sending.get(key)?.id);
  return note && isCurrent ? note.text : "";
}

export function useNote(of: NotePlace): [words: string, write: (words: string) => void] {
  const place = notePlace(of);
  useBegunText(place);
  function write(text: string): void {
    if (text === "") settleText(place);
    else keepText({ ...place, text, seen: of.newest?.id });
  }
  return [noteNow(of), write];
}

/** The press was answered: with its take, or with none. */
export type NoteAnswered = (take: Take | undefined) => void;

/**
 * For a press that sends the next take, with the note or without it. Words that went are gone once that is there. Those
 * that it left out, and what is written after the press, are for the take after it.
 */
export function sendNote(of: NotePlace, withNote: boolean): NoteAnswered {
  const place = notePlace(of);
  const note = begunText(place);
  const isWaiting = !withNote && note?.seen === of.newest?.id;
  sending.set(keyOf(place), of.newest);
  return (take) => {
    sending.delete(keyOf(place));
    if (!take) return;
    if (note && !isWaiting) settleText(place, note.text);
    const left = begunText(place);
    if (left) keepText({ ...left, seen: take.id });
  };
}
