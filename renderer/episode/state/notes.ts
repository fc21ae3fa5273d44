import type { Take } from "../../../shared/records.ts";
import { keepText, placeNow, settleText, useBegunText } from "../../app/begunTexts.ts";
import type { SlotKey } from "../../takes/slots.ts";

/** What the creator wrote for a next take or a rewrite and has not sent yet: it stays, whatever they look at meanwhile. */

export interface NotePlace {
  productionId: string;
  /** The next take of a slot, or the rewrite of a shot or of the whole episode. */
  of: SlotKey | `rewrite:${string}` | "rewrite";
  /** The slot's, whatever became of it. Once there is another one, the words were for that, or are old. */
  newest?: Take | undefined;
}

export function useNote({
  productionId,
  of,
  newest,
}: NotePlace): [words: string, write: (words: string) => void] {
  const place = placeNow(["note", productionId, of]);
  const note = useBegunText(place);
  function write(text: string): void {
    if (text === "") settleText(place);
    else keepText({ ...place, text, seen: newest?.id });
  }
  return [note && note.seen === newest?.id ? note.text : "", write];
}
