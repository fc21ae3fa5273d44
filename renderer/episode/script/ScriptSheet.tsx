/*
 * Draws the script as a list of shots, with a scene heading where a film's scene begins and the
 * rewrite panel under the shot it is open for. Moving, adding and removing are handled here for
 * all rows, because each needs the list or the production and must then say where the focus goes.
 * Rows are found in the page by the id of their shot number. The callbacks and the scenes are
 * memoized, so that a row whose props are unchanged is not drawn again.
 */
import { memo, type RefObject, useCallback, useMemo } from "react";
import type { Shot } from "../../../shared/records.ts";
import { secondsOf } from "../../../shared/show/scenes.ts";
import { useWords } from "../../app/words.ts";
import { productionIn, shotsOf } from "../../takes/slots.ts";
import { tidyDots } from "../../ui/dots.ts";
import { isFocusLost } from "../../ui/focus.ts";
import { MoreIcon } from "../../ui/icons.ts";
import { Press } from "../../ui/Press.tsx";
import { stepInList, useShotSelection } from "../state/selection.ts";
import type { StepProps } from "../stepProps.ts";
import { scrollMotion } from "../ui/motion.ts";
import { bringIntoView } from "./bringIntoView.ts";
import { RewritePanel } from "./RewritePanel.tsx";
import { SceneHead } from "./SceneHead.tsx";
import { ScriptShotRow, shotNumberId } from "./ScriptShotRow.tsx";
import { type NumberedScene, scenesByFirstShot } from "./sceneOf.ts";
import "./ScriptSheet.css";

interface Rewriting {
  /** The note of the panel that is open. */
  note: RefObject<HTMLTextAreaElement | null>;
  onRewrite(shotId: string): void;
  onRewriteClose(shotId: string): void;
}

/** The episode, shot by shot, on one sheet of paper. */
export function ScriptSheet({
  data,
  edits,
  rewritten,
  ...rewriting
}: StepProps &
  Rewriting & {
    /** The shot whose rewrite panel is open. */
    rewritten: string | undefined;
  }) {
  const t = useWords();
  const { production, shots, writable } = data;
  const { shotId, select } = useShotSelection();
  // Keeps the same scene objects from one render to the next; new ones each time would make the
  // memoized entries that begin a scene draw again.
  const scenes = useMemo(() => scenesByFirstShot(production), [production]);

  const move = useCallback(
    (from: string, step: 1 | -1) => {
      const ids = shots.map(({ id }) => id);
      const next = stepInList(ids, from, step);
      // At an end of the list there may be no other shot to go to, and then selection, focus and
      // scrolling stay as they are.
      if (next === undefined || next === from) return;
      select(next);
      // Focusing without a scroll leaves the movement to the call below, which follows the chosen
      // motion.
      document.getElementById(shotNumberId(next))?.focus({ preventScroll: true });
      bringIntoView(next, scrollMotion());
    },
    [shots, select],
  );

  // Taken out by itself so that the callbacks depend on this function and not on the whole edits
  // object.
  const { act } = edits;
  /** At the end, where no shot is named. The new one is written next. */
  const add = useCallback(
    async (after?: string) => {
      const accepted = await act((view) => {
        // The last shot is read from the view passed in, not from the rendered list, so it is the
        // last one at the time the intent is made. An episode without shots yields undefined, and
        // the field is then left out.
        const afterShotId = after ?? shotsOf(productionIn(view, production.id)).at(-1)?.id;
        return {
          type: "addShowShot",
          productionId: production.id,
          ...(afterShotId !== undefined && { afterShotId }),
        };
      });
      const added = accepted?.created?.shotId;
      // Without the id of a new shot there is no row to write in or scroll to.
      if (added === undefined) return;
      writeShot(added);
      bringIntoView(added, scrollMotion());
    },
    [act, production.id],
  );

  /** The keyboard goes on at the shot that takes its place, or at the last one. */
  const remove = useCallback(
    async (shotId: string) => {
      const at = shots.findIndex(({ id }) => id === shotId);
      // Chosen before the removal, while the place is still known. Of A, B and C, removing B gives
      // C, removing C gives B, and removing a sole shot gives none.
      const next = shots[at + 1] ?? shots[at - 1];
      await act(() => ({ type: "removeShowShot", productionId: production.id, shotId }));
      // Removing the row that held the focus loses it. If the creator has put it elsewhere while
      // waiting, it stays there.
      if (next && isFocusLost()) {
        document.getElementById(shotNumberId(next.id))?.focus({ preventScroll: true });
      }
    },
    [act, production.id, shots],
  );

  return (
    <section className="scriptSheet paper" aria-label={t("episode:script.sheet")}>
      <header>
        {tidyDots(
          t("episode:script.facts", {
            count: shots.length,
            seconds: Math.round(secondsOf(shots)),
          }),
        )}
      </header>
      {shots.length === 0 ? (
        <p>{t("episode:script.noShots")}</p>
      ) : (
        <ol>
          {shots.map((shot, index) => (
            <ScriptEntry
              key={shot.id}
              data={data}
              edits={edits}
              shot={shot}
              index={index}
              {...rewriting}
              scene={scenes.get(shot.id)}
              isSelected={shot.id === shotId}
              isRewritten={shot.id === rewritten}
              onSelect={select}
              onMove={move}
              onAdd={add}
              onRemove={remove}
            />
          ))}
        </ol>
      )}
      {writable && (
        <Press look="quiet" onClick={() => add()}>
          <MoreIcon />
          {t("episode:script.addShot")}
        </Press>
      )}
    </section>
  );
}

/** Puts the keyboard on what is seen in a shot, unless the creator writes elsewhere by now. */
function writeShot(shotId: string): void {
  // Goes from the shot number up to its article and takes the first textarea in it. If the row is
  // not in the page, nothing happens.
  const words = document
    .getElementById(shotNumberId(shotId))
    ?.closest("article")
    ?.querySelector("textarea");
  if (!document.activeElement?.matches("input, textarea")) words?.focus({ preventScroll: true });
}

/** Only what changed in it, or with it, draws it again. */
const ScriptEntry = memo(function ScriptEntry({
  data,
  edits,
  shot,
  index,
  scene,
  isSelected,
  isRewritten,
  onSelect,
  onMove,
  onAdd,
  onRemove,
  note,
  onRewrite,
  onRewriteClose,
}: StepProps &
  Rewriting & {
    shot: Shot;
    /**
     * Counts from 0; the rewrite panel is given index + 1 as the shot's number.
     */
    index: number;
    /** The film's scene that begins here. */
    scene: NumberedScene | undefined;
    isSelected: boolean;
    isRewritten: boolean;
    /**
     * Undefined lets go of the selection.
     */
    onSelect(shotId: string | undefined): void;
    onMove(from: string, step: 1 | -1): void;
    onAdd(after: string): void;
    onRemove(shotId: string): void;
  }) {
  const { id } = shot;
  return (
    <li>
      {scene && <SceneHead {...scene} places={data.show.places} />}
      <ScriptShotRow
        data={data}
        shot={shot}
        index={index}
        edits={edits}
        selected={isSelected}
        onSelect={(selected) => onSelect(selected ? id : undefined)}
        onMove={(step) => onMove(id, step)}
        onAdd={() => onAdd(id)}
        onRemove={() => onRemove(id)}
        onRewrite={() => onRewrite(id)}
      />
      {isRewritten && (
        <RewritePanel
          productionId={data.production.id}
          shot={{ id, n: index + 1 }}
          field={note}
          onClose={() => onRewriteClose(id)}
        />
      )}
    </li>
  );
});
