import type { Take } from "../../../shared/records.ts";
import { createKeptStore } from "../../app/keptStore.ts";
import type { SlotKey } from "../../takes/slots.ts";
import type { EpisodeKey } from "./episodeStore.ts";

/** What the creator wrote for a next take or a rewrite and has not sent yet: it stays, whatever they look at meanwhile. */

interface Note {
  words: string;
  /** The newest take when they were written. */
  after?: string | undefined;
}

const unsent = createKeptStore<Readonly<Record<string, Note>>>("notes", {});

export interface NotePlace {
  episode: EpisodeKey;
  /** The next take of a slot, or the rewrite of a shot or of the whole episode. */
  of: SlotKey | `rewrite:${string}` | "rewrite";
  /** The slot's, whatever became of it. Once there is another one, the words were for that, or are old. */
  newest?: Take | undefined;
}

export function useNote({
  episode,
  of,
  newest,
}: NotePlace): [words: string, write: (words: string) => void] {
  const key = `${episode}\n${of}`;
  const note = unsent.use()[key];
  function write(words: string): void {
    const { [key]: _, ...others } = unsent.get();
    unsent.set(words === "" ? others : { ...others, [key]: { words, after: newest?.id } });
  }
  return [note && note.after === newest?.id ? note.words : "", write];
}
