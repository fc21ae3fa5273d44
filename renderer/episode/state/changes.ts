import { useEffect, useEffectEvent, useMemo } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import type { WindowIntent } from "../../../shared/intents.ts";
import { type Accepted, type Apply, type Change, inLine } from "../../app/changeLine.ts";
import { currentFolderSnapshot, isWritingRunningRefusal, Refused } from "../../app/folder.ts";
import { byMark } from "../../app/marks.ts";
import { useToast } from "../../app/store.tsx";
import { translate } from "../../app/words.ts";
import { keyOf } from "../../ui/keys.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import type { EpisodeKey } from "./episodeStore.ts";
import { pushUndoStep, takeUndoStep, useCanUndo } from "./undo.ts";

/** The changes of an open episode, each of which can be undone. */

export interface EpisodeEdits {
  /** One change, which a failure rejects. Null where another folder is open by its turn. */
  edit(change: Change, seen?: { rev?: number }): Promise<Accepted | null>;
  /** Several that are undone as one: within it goes each by `apply`. It serves a text field as its `line` too. */
  change: typeof inLine;
  /**
   * One change of a press, also where a take landed in between: a failure is told in a toast, and answers null. So does
   * a change that `isMade` already by its turn, which is not made again.
   */
  act(change: Change, isMade?: (view: ProjectView) => boolean): Promise<Accepted | null>;
  undo(): Promise<void>;
  canUndo: boolean;
}

/** The folder's line, keeping how to undo what goes through it. */
export const undoableLine =
  (episode: EpisodeKey): typeof inLine =>
  (turn, folder) =>
    inLine(async (apply) => {
      const inverses: WindowIntent[] = [];
      try {
        return await turn(async (change, seen) => {
          const accepted = await apply(change, seen);
          if (accepted.inverse) inverses.unshift(accepted.inverse);
          return accepted;
        });
      } finally {
        pushUndoStep(episode, inverses);
      }
    }, folder);

/** A press's change, unless it is made already by its turn. */
export const actOnce = (
  line: typeof inLine,
  wanted: Change,
  isMade: (view: ProjectView) => boolean = () => false,
): Promise<Accepted | null> =>
  line(async (apply) => {
    const view = currentFolderSnapshot();
    if (view && isMade(view)) return null;
    return apply(typeof wanted === "function" ? wanted : () => wanted);
  });

/** Makes changes one after the other: each leaves `changes` once it is made, and what takes it back goes first in `others`. */
async function makeEach(changes: WindowIntent[], others: WindowIntent[], apply: Apply) {
  for (;;) {
    const [next] = changes;
    if (!next) return;
    const { inverse } = await apply(next);
    changes.shift();
    if (inverse) others.unshift(inverse);
  }
}

/**
 * Whether there was anything to undo. The step is taken at its turn: what is still being saved comes first. Where one of
 * its changes is refused, those that were undone before it are made again.
 */
export const undoNewest = (episode: EpisodeKey): Promise<boolean | null> =>
  inLine(async (apply) => {
    const step = takeUndoStep(episode);
    const left = [...(step ?? [])];
    const undone: WindowIntent[] = [];
    try {
      await makeEach(left, undone, apply);
    } catch (error) {
      const failure = await makeEach(undone, left, apply).then(
        () => error,
        (stopped: unknown) => stopped,
      );
      // What the folder doesn't take at the moment is left for the next Undo, as is what was undone in part.
      const isForNow = !(failure instanceof Refused) || isWritingRunningRefusal(failure);
      if (isForNow || undone.length > 0) pushUndoStep(episode, left);
      throw failure;
    }
    return step !== undefined;
  });

/** `hasKey`: Command+Z undoes, unless it is meant for a text that is being written. */
export function useEpisodeEdits(episode: EpisodeKey, hasKey: boolean): EpisodeEdits {
  const toast = useToast();
  const canUndo = useCanUndo(episode);

  const actions = useMemo(() => {
    const change = undoableLine(episode);
    const edit: EpisodeEdits["edit"] = (wanted, seen) => change((apply) => apply(wanted, seen));
    const told = async <T>(doing: Promise<T>): Promise<T | null> => {
      try {
        return await doing;
      } catch (error) {
        toast(bridgeErrorText(error), "error");
        return null;
      }
    };
    return {
      change,
      edit,
      act: (wanted: Change, isMade?: (view: ProjectView) => boolean) =>
        told(actOnce(change, wanted, isMade)),
      async undo() {
        if (await told(undoNewest(episode))) toast(translate("episode:undo.done"), "info");
      },
    };
  }, [episode, toast]);

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (keyOf(event) !== "Mod+Z" || event.altKey || event.defaultPrevented) return;
    if (isWriting(event.target) || document.querySelector(byMark("dialog-scrim"))) return;
    event.preventDefault();
    void actions.undo();
  });
  useEffect(() => {
    if (!hasKey) return;
    const listener = (event: KeyboardEvent) => onKey(event);
    addEventListener("keydown", listener);
    return () => removeEventListener("keydown", listener);
  }, [hasKey]);

  return useMemo(() => ({ ...actions, canUndo }), [actions, canUndo]);
}

const isWriting = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable ||
    target.matches("textarea, select, input:not([type=checkbox], [type=radio], [type=range])"));
