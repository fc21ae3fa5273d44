/*
 * Renders one shot of the script as a row: its number, its seconds, its words and, if the episode
 * is writable, its menu. The row holds no selection of its own; clicks, focus and keys are
 * reported through onSelect and onMove, and the parent passes selected back. Changes to the shot
 * go through one edits object, bound to this production and shot, which the fields and the menu
 * share.
 */
import { type KeyboardEvent, useMemo, useRef } from "react";
import type { Shot } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { keyOf } from "../../ui/keys.ts";
import type { EpisodeEdits } from "../state/changes.ts";
import type { EpisodeData } from "../state/data.ts";
import { ShotMenu } from "./ShotMenu.tsx";
import { ShotSecondsField } from "./ShotSecondsField.tsx";
import { ShotWords } from "./ShotWords.tsx";
import { shotEdits } from "./shotEdits.ts";
import "./ScriptShotRow.css";

export interface ScriptShotRowProps {
  data: EpisodeData;
  shot: Shot;
  /** Its place among the episode's shots. */
  index: number;
  edits: EpisodeEdits;
  selected: boolean;
  /** True selects this shot, false none. */
  onSelect(selected: boolean): void;
  /** To the next shot, or to the one before. */
  onMove(step: 1 | -1): void;
  /** Puts a shot after this one. */
  onAdd(): void;
  onRemove(): void;
  onRewrite(): void;
}

/** The element that has the focus while the arrow keys go from shot to shot. */
export const shotNumberId = (shotId: string): string => `shot-number-${shotId}`;

/** A shot in the script, edited where it stands. */
export function ScriptShotRow({
  data,
  shot,
  index,
  edits: { act, change },
  selected,
  onSelect,
  onMove,
  onAdd,
  onRemove,
  onRewrite,
}: ScriptShotRowProps) {
  const t = useWords();
  // Lets the focus handler tell the number button from everything else in the row.
  const number = useRef<HTMLButtonElement>(null);
  const { production, show, characters, writable } = data;
  // People count shots from 1: index 0 is shot 1 in the labels and titles.
  const n = index + 1;
  // Depends on act and change rather than on the object that carries them, so the bound edits stay
  // the same object when only that wrapper is new.
  const edits = useMemo(
    () => shotEdits({ act, change }, production.id, shot.id),
    [act, change, production.id, shot.id],
  );

  // Keys that aren't handled return before preventDefault and keep their usual effect, as does
  // Escape when the shot isn't selected. For the arrows, preventDefault stops the page from
  // scrolling as well.
  function onNumberKey(event: KeyboardEvent): void {
    const key = keyOf(event);
    if (key === "ArrowDown") onMove(1);
    else if (key === "ArrowUp") onMove(-1);
    else if (key === "Escape" && selected) onSelect(false);
    else return;
    event.preventDefault();
  }

  return (
    <article
      className={joinClasses("scriptShotRow", selected && "scriptShotRow-selected")}
      aria-current={selected || undefined}
      onFocus={({ target }) => {
        // React's focus events bubble, so entering any field selects the row. The number is left
        // out because its click toggles: were the row selected by the focus, the click that
        // follows would unselect it again. It also lets the number keep the focus after Escape has
        // unselected the shot.
        if (!selected && target !== number.current) onSelect(true);
      }}
    >
      <div className="scriptShotRow-number">
        <button
          type="button"
          ref={number}
          id={shotNumberId(shot.id)}
          aria-label={t("episode:script.shot", { n })}
          aria-pressed={selected}
          title={t("episode:script.pickTitle", { n })}
          onClick={() => onSelect(!selected)}
          onKeyDown={onNumberKey}
        >
          {n}
        </button>
        <ShotSecondsField shot={shot} n={n} writable={writable} edits={edits} />
      </div>
      <ShotWords
        shot={shot}
        n={n}
        characters={characters}
        writable={writable}
        edits={edits}
        places={show.places}
        hasSound={show.format === "film"}
      />
      {writable && (
        <ShotMenu
          data={data}
          index={index}
          act={act}
          edits={edits}
          onAdd={onAdd}
          onRemove={onRemove}
          onRewrite={onRewrite}
          shotId={shot.id}
        />
      )}
    </article>
  );
}
