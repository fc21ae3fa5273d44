import { type ReactNode, useEffect, useId, useLayoutEffect, useRef } from "react";
import { isUpright } from "../../../shared/show/formats.ts";
import { byMark } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { SectionHeading } from "../../ui/SectionHeading.tsx";
import type { StepProps } from "../stepProps.ts";
import { BoardGrid, fixedColumns } from "./BoardGrid.tsx";
import type { BoardActs, BoardCardView } from "./boardView.ts";
import { BOARD_GAP } from "./fitBoardGrid.ts";
import { PrepTile } from "./PrepTile.tsx";
import { useStageFit } from "./useStageFit.ts";
import "./BoardPictures.css";

/** The pictures that everything is drawn from, and a picture for each shot: on top is what is to be done. */
export function BoardPictures({
  data,
  edits,
  prep,
  cards,
  acts,
  isToCheck,
  findings,
  onLook,
}: StepProps & {
  prep: readonly WorkItem[];
  cards: readonly BoardCardView[];
  acts: BoardActs;
  /** The creator is asked whether what the shots are drawn from is their own. */
  isToCheck: boolean;
  /** What the check found, under the pictures that it looked at. */
  findings: ReactNode;
  onLook(shotId: string): void;
}) {
  const t = useWords();
  const [prepTitle, boardTitle] = [useId(), useId()];
  const box = useRef<HTMLDivElement>(null);
  const designs = useRef<HTMLElement>(null);
  const { characters, show } = data;
  const { format } = show;
  const hasShots = cards.length > 0;
  const fit = useStageFit(box, hasShots ? cards.length : prep.length, format);
  const isPrepared = prep.every(({ done }) => done);
  const isSettled =
    hasShots && isPrepared && !prep.some(({ outOfDate, running }) => outOfDate || running);
  const [look] = prep;
  const drawnNext = isPrepared ? "episode:board.boardSentence" : "episode:board.afterPrep";
  function showWhatIsNext(): void {
    if (isToCheck) designs.current?.scrollIntoView({ block: "start" });
    else box.current?.closest(byMark("stage"))?.scrollTo({ top: 0 });
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the two have just changed places.
  useLayoutEffect(showWhatIsNext, [isSettled]);
  const isShown = fit !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the shot in hand, still to be drawn, comes into view by itself.
  useEffect(() => {
    if (!isSettled || isToCheck) showWhatIsNext();
  }, [isShown]);

  if (!fit) return <div ref={box} />;
  const tileWidth = isUpright(format) ? 140 : 280;
  const tileColumns = fit.compact
    ? `repeat(auto-fill, minmax(${tileWidth}px, 1fr))`
    : fixedColumns(fit);

  const design = (
    <section key="design" ref={designs} className="boardPictures-prep" aria-labelledby={prepTitle}>
      <SectionHeading
        id={prepTitle}
        title={t("episode:board.prepTitle")}
        intro={t("episode:board.prepSentence")}
      />
      <ul style={{ gridTemplateColumns: tileColumns }}>
        {prep.map((item) => (
          <PrepTile
            key={item.key}
            {...{ data, edits, item, acts }}
            waitsFor={item === look || look?.done ? undefined : t("episode:board.afterLook")}
          />
        ))}
      </ul>
      {findings}
    </section>
  );
  const board = (
    <section key="board" className="boardPictures-board" aria-labelledby={boardTitle}>
      {isSettled ? (
        <h2 className="unseen" id={boardTitle}>
          {t("episode:board.boardTitle")}
        </h2>
      ) : (
        <SectionHeading
          id={boardTitle}
          title={t("episode:board.boardTitle")}
          intro={t(hasShots ? drawnNext : "episode:state.empty")}
        />
      )}
      <BoardGrid {...{ cards, characters, format, fit, onLook }} look={show.look} />
    </section>
  );
  const width = fit.columns * (fit.width + BOARD_GAP.across) - BOARD_GAP.across;
  return (
    <div
      ref={box}
      className={isSettled && fit.whole ? "boardPictures boardPictures-whole" : "boardPictures"}
      style={{ width }}
    >
      {isSettled ? [board, design] : [design, board]}
    </div>
  );
}
