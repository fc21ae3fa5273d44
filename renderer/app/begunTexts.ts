import { useSyncExternalStore } from "react";
import type { ProjectView } from "../../shared/folder.ts";
import { currentFolderSnapshot } from "./folder.ts";
import { createKeptStore, keepNow } from "./keptStore.ts";

/**
 * What the creator has written in a show and what is not in its records: still being typed, kept out, or for a take that
 * is not sent yet. It outlives its field.
 */

/** Names a text of a show: its kind, and what finds it among those. */
export type TextPlace = readonly [kind: string, ...where: (string | number)[]];

interface InFolder {
  root: string;
  identity: string;
  /** The id of the show's folder, which a copy has too. Another show may have its name by now. */
  folder: string;
}

interface Place extends InFolder {
  at: TextPlace;
}

export interface BegunText extends Place {
  text: string;
  /** What the creator saw when they wrote it: what stood in the record, or the newest take. */
  seen?: string | undefined;
}

const begun = createKeptStore<readonly BegunText[]>("texts", []);

const folderOf = (view: ProjectView | null): InFolder => ({
  root: view?.root ?? "",
  identity: view?.identity ?? "",
  folder: view?.file.id ?? "",
});

/** In the open folder. */
export const placeNow = (at: TextPlace): Place => ({ ...folderOf(currentFolderSnapshot()), at });

/**
 * A folder that was renamed or moved is known by its identity, and one that was put back from a backup by its place. Any
 * other with the show's id may be a copy, also while the first one is not to be found: its disk may be away.
 */
const isIn =
  ({ root, identity, folder }: InFolder) =>
  (one: InFolder): boolean =>
    one.folder === folder && (one.root === root || one.identity === identity);

const isAt =
  ({ at, ...folder }: Place) =>
  (one: Place): boolean =>
    isIn(folder)(one) && one.at.join("\n") === at.join("\n");

export const hasBegunTexts = (): boolean => begun.get().length > 0;

export const begunText = (place: Place): BegunText | undefined => begun.get().find(isAt(place));

/** For components: another text there draws them again. */
export const useBegunText = (place: Place): BegunText | undefined =>
  useSyncExternalStore(begun.subscribe, () => begunText(place));

export function keepText(text: BegunText): void {
  const isThis = isAt(text);
  begun.set([...begun.get().filter((one) => !isThis(one)), text]);
}

/**
 * It is given up, or in its record: then what was `saved`, while newer words stay. Main hears of it before any later
 * change: a crash takes no Undo back.
 */
export function settleText(place: Place, saved?: string): void {
  const text = begunText(place)?.text;
  if (text === undefined || (saved !== undefined && text !== saved)) return;
  const isThis = isAt(place);
  begun.set(begun.get().filter((one) => !isThis(one)));
  void keepNow();
}

export const begunTextsIn = (view: ProjectView): BegunText[] =>
  begun.get().filter(isIn(folderOf(view)));
