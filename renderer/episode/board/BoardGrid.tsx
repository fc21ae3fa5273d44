import { type CSSProperties, type KeyboardEvent, useRef } from "react";
import type { Character, FormatId } from "../../../shared/records.ts";
import { marked } from "../../app/marks.ts";
import { keyOf } from "../../ui/keys.ts";
import { stepBy, useShotSelection } from "../state/selection.ts";
import { BoardCard } from "./BoardCard.tsx";
import type { BoardCardView } from "./boardView.ts";
import {
  BOARD_GAP,
  type BoardFit,
  CAPTION_HEIGHT,
  COMPACT_CAPTION_HEIGHT,
} from "./fitBoardGrid.ts";
import "./BoardGrid.css";

export const fixedColumns = ({ columns, width }: BoardFit): string =>
  `repeat(${columns}, ${width}px)`;

/** The episode's shots as pictures. The arrows move the selection over them. */
export function BoardGrid({
  cards,
  characters,
  format,
  look,
  fit,
  onLook,
}: {
  cards: readonly BoardCardView[];
  characters: readonly Character[];
  format: FormatId;
  /** The show's look, for what is being drawn. */
  look: string | undefined;
  fit: BoardFit;
  onLook(shotId: string): void;
}) {
  const { shotId, select } = useShotSelection();
  const list = useRef<HTMLOListElement>(null);
  const steps = new Map([
    ["ArrowRight", 1],
    ["ArrowLeft", -1],
    ["ArrowDown", fit.columns],
    ["ArrowUp", -fit.columns],
  ]);

  function onKeyDown(event: KeyboardEvent): void {
    const key = keyOf(event);
    if (key === "Escape" && shotId !== undefined) {
      event.preventDefault();
      select(undefined);
    }
    const step = steps.get(key);
    if (step === undefined) return;
    event.preventDefault();
    const ids = cards.map(({ shot }) => shot.id);
    const reached = stepBy(ids, shotId, step);
    if (reached === undefined) return;
    select(reached);
    const press = list.current?.children[ids.indexOf(reached)]?.querySelector("button");
    press?.focus({ preventScroll: true });
  }

  const style: CSSProperties & Record<"--caption", string> = {
    gap: `${BOARD_GAP.down}px ${BOARD_GAP.across}px`,
    gridTemplateColumns: fixedColumns(fit),
    "--caption": `${fit.compact ? COMPACT_CAPTION_HEIGHT : CAPTION_HEIGHT}px`,
  };
  return (
    <ol className="boardGrid" ref={list} style={style} onKeyDown={onKeyDown}>
      {cards.map((card) => (
        <li key={card.shot.id} {...marked("picture", card.item.key)}>
          <BoardCard
            card={card}
            characters={characters}
            format={format}
            look={look}
            onLook={onLook}
            selected={card.shot.id === shotId}
            compact={fit.compact}
            onSelect={select}
          />
        </li>
      ))}
    </ol>
  );
}
