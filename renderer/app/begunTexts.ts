import type { ProjectView } from "../../shared/folder.ts";
import { createKeptStore, keepNow } from "./keptStore.ts";

/**
 * The texts of shows that the creator has written and that are not in their records: still being typed, or kept out.
 * They outlive their field.
 */

/** Names a text of a show: its kind, and what finds it among those. */
export type TextPlace = readonly [kind: string, ...where: (string | number)[]];

interface Place {
  root: string;
  /** The id of the show's folder, which a copy has too. Another show may have its name by now. */
  folder: string;
  at: TextPlace;
}

export interface BegunText extends Place {
  text: string;
  /** What stood in the record when the creator began to write over it. */
  seen?: string | undefined;
}

const begun = createKeptStore<readonly BegunText[]>("texts", []);

const isAt =
  ({ root, folder, at }: Place) =>
  (one: Place): boolean =>
    one.root === root && one.folder === folder && one.at.join("\n") === at.join("\n");

export const hasBegunTexts = (): boolean => begun.get().length > 0;

export const begunText = (place: Place): BegunText | undefined => begun.get().find(isAt(place));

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

/** Those of a folder, also where it was renamed or moved since. */
export async function begunTextsIn({ root, file }: ProjectView): Promise<BegunText[]> {
  const isElsewhere = (one: BegunText): boolean => one.folder === file.id && one.root !== root;
  if (begun.get().some(isElsewhere)) {
    const there = new Set((await mivo.recentProjects()).map((recent) => recent.root));
    const follow = (one: BegunText): BegunText =>
      isElsewhere(one) && !there.has(one.root) ? { ...one, root } : one;
    begun.set(begun.get().map(follow));
  }
  return begun.get().filter((one) => one.root === root && one.folder === file.id);
}
