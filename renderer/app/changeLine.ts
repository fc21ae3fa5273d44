import type { ProjectView } from "../../shared/folder.ts";
import type { ApplyAnswer, WindowIntent } from "../../shared/intents.ts";
import {
  applyIntent,
  currentFolderSnapshot,
  currentRev,
  folderGeneration,
  isStaleRefusal,
  waitForFolderRev,
} from "./folder.ts";

/**
 * The line in which every change of the open folder waits for its turn. One starts once the window holds the one before,
 * and is made of the newest records: so none is refused for its forerunner, and none takes it back.
 */

export type Accepted = Extract<ApplyAnswer, { ok: true }>;

/** A change, or what makes it of the records as they are at its turn: anew, where they moved on meanwhile. */
export type Change = WindowIntent | ((view: ProjectView) => WindowIntent);

/** Makes one change of a turn. Its answer is there once the window holds it. */
export type Apply = (change: Change, seen?: { rev?: number }) => Promise<Accepted>;

/** Main tells a change before it answers it. What it could not tell is not waited for any longer than this. */
const UNTOLD_MS = 5000;

let line: Promise<unknown> = Promise.resolve();

/**
 * Runs at its turn. A failure is the caller's, and the line goes on. Null, silently, where another folder is open by
 * then: `folder` is the generation of the one that is meant. Within the turn changes go by its own `apply`, for a new
 * turn would wait for this one.
 */
export function inLine<T>(
  turn: (apply: Apply) => Promise<T>,
  folder = folderGeneration(),
): Promise<T | null> {
  const isOpen = (): boolean => folder === folderGeneration();

  const apply: Apply = async (change, seen) => {
    const view = currentFolderSnapshot();
    if (!view || !isOpen()) throw new Error("no folder is open");
    const isMade = typeof change === "function";
    let answer: Accepted;
    try {
      answer = await applyIntent(isMade ? change(view) : change, seen);
    } catch (error) {
      // Something of the desk's own came in between, as a take that landed.
      const isOutrun = isStaleRefusal(error) && currentRev() > view.rev;
      if (isMade && !seen && isOutrun) return apply(change);
      throw error;
    }
    await Promise.race([
      waitForFolderRev(answer.rev, folder),
      new Promise((resolve) => setTimeout(resolve, UNTOLD_MS)),
    ]);
    return answer;
  };

  const done = line.then(async () => {
    try {
      return isOpen() ? await turn(apply) : null;
    } catch (error) {
      if (isOpen()) throw error;
      return null;
    }
  });
  line = done.catch(() => {});
  return done;
}

/** A press that makes one change. */
export const change = (wanted: Change): Promise<Accepted | null> =>
  inLine((apply) => apply(wanted));

/* Whatever has main read or leave the folder */

/** The creator's texts that main refused, until they are settled. Each leads to its notice. */
const refusedTexts = new Set<() => void>();

/** Answers what to call once the text is settled. */
export function holdForRefused(show: () => void): () => void {
  refusedTexts.add(show);
  return () => void refusedTexts.delete(show);
}

/**
 * For a press that pays, renders, exports or leaves: until the creator's words are in the folder. False where one of
 * them was refused. Its notice is shown then, and the press does nothing.
 */
export async function finishChanges(): Promise<boolean> {
  const writing = document.activeElement;
  if (writing instanceof HTMLElement && writing.matches("input, textarea")) writing.blur();
  let last: unknown;
  do {
    last = line;
    await last;
  } while (last !== line);
  const [show] = refusedTexts;
  show?.();
  return show === undefined;
}
