import type { Take } from "../../../shared/records.ts";
import type { SlotKey } from "../../takes/slots.ts";
import { createEpisodeStore, type EpisodeKey } from "./episodeStore.ts";

/** What the creator wrote for a next take or a rewrite and has not sent yet: it stays, whatever they look at meanwhile. */

interface Note {
  words: string;
  /** The newest take when they were written. */
  after: string | undefined;
}

/** What a note is for: the next take of a slot, or the rewrite of a shot or of the whole episode. */
type NoteOf = SlotKey | `rewrite:${string}` | "rewrite";

const unsent = createEpisodeStore<ReadonlyMap<NoteOf, Note>>(new Map());

export interface NotePlace {
  episode: EpisodeKey;
  of: NoteOf;
  /** The slot's, whatever became of it. Once there is another one, the words were for that, or are old. */
  newest?: Take | undefined;
}

export function useNote({
  episode,
  of,
  newest,
}: NotePlace): [words: string, write: (words: string) => void] {
  const note = unsent.use(episode).get(of);
  const write = (words: string): void =>
    unsent.set(episode, new Map(unsent.get(episode)).set(of, { words, after: newest?.id }));
  return [note && note.after === newest?.id ? note.words : "", write];
}
