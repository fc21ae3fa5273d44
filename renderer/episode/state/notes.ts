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

const notePlace = ({ productionId, of }: NotePlace) => placeNow(["note", productionId, of]);

export function useNote(of: NotePlace): [words: string, write: (words: string) => void] {
  const { newest } = of;
  const place = notePlace(of);
  const note = useBegunText(place);
  function write(text: string): void {
    if (text === "") settleText(place);
    else keepText({ ...place, text, seen: newest?.id });
  }
  return [note && note.seen === newest?.id ? note.text : "", write];
}

/**
 * For a press that sends the next take, with the note or without it. Words that went are gone once that is there. Those
 * that it left out, and what is written after the press, are for the take after it.
 */
export function noteForTake(of: NotePlace, withNote: boolean): (take: Take) => void {
  const place = notePlace(of);
  const note = begunText(place);
  const isWaiting = !withNote && note?.seen === of.newest?.id;
  return ({ id }) => {
    if (note && !isWaiting) settleText(place, note.text);
    const left = begunText(place);
    if (left) keepText({ ...left, seen: id });
  };
}
