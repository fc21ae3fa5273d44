import { type ReactNode, useEffect, useId, useLayoutEffect, useRef, useState } from "react";
import { isUpright } from "../../../shared/show/formats.ts";
import { byMark } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { isFocusLost } from "../../ui/focus.ts";
import { SectionHeading } from "../../ui/SectionHeading.tsx";
import { waitsForDesign } from "../rules/steps.ts";
import type { StepProps } from "../stepProps.ts";
import { BoardGrid, fixedColumns } from "./BoardGrid.tsx";
import type { BoardActs, BoardCardView } from "./boardView.ts";
import { BOARD_GAP } from "./fitBoardGrid.ts";
import { PrepTile } from "./PrepTile.tsx";
import { useStageFit } from "./useStageFit.ts";
import "./BoardPictures.css";

/** A picture that the creator has before them, and whatever has the focus. */
interface Seen {
  picture: Element;
  top: number;
  focused: Element | null;
}

function seenIn(pictures: HTMLElement | null): Seen | undefined {
  const stage = pictures?.closest(byMark("stage"))?.getBoundingClientRect();
  if (!pictures || !stage) return undefined;
  const middle = stage.top + stage.height / 2;
  const topOf = (one: Element) => one.getBoundingClientRect().top;
  const picture = [...pictures.querySelectorAll("li")].findLast((one) => topOf(one) <= middle);
  return picture && { picture, top: topOf(picture), focused: document.activeElement };
}

function keepInView({ picture, top, focused }: Seen): void {
  picture.closest(byMark("stage"))?.scrollBy({ top: picture.getBoundingClientRect().top - top });
  // What changes its place in the page loses it.
  if (isFocusLost() && focused instanceof HTMLElement) focused.focus({ preventScroll: true });
}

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
  const drawnNext = isPrepared ? "episode:board.boardSentence" : "episode:board.afterPrep";
  function showWhatIsNext(): void {
    if (isToCheck) designs.current?.scrollIntoView({ block: "start" });
    else box.current?.closest(byMark("stage"))?.scrollTo({ top: 0 });
  }
  // The two change places a render later: what is in view is found where it stood until then.
  const [isBoardFirst, putBoardFirst] = useState(isSettled);
  const order = useRef<{ isBoardFirst?: boolean; isPrepared: boolean; seen?: Seen | undefined }>({
    isPrepared,
  });
  useLayoutEffect(() => {
    const { current: last } = order;
    if (last.isBoardFirst !== isBoardFirst) {
      if (last.seen) keepInView(last.seen);
      else showWhatIsNext();
    }
    // Where a picture is only drawn again, nothing else comes next.
    const isRedrawn = last.isPrepared && isPrepared;
    const seen = isRedrawn && isSettled !== isBoardFirst ? seenIn(box.current) : undefined;
    order.current = { isBoardFirst, isPrepared, seen };
    putBoardFirst(isSettled);
  });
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
        {prep.map((item) => {
          const first = waitsForDesign(prep, item);
          return (
            <PrepTile
              key={item.key}
              data={data}
              edits={edits}
              item={item}
              acts={acts}
              waitsFor={first && t(`episode:board.after.${first}`)}
            />
          );
        })}
      </ul>
      {findings}
    </section>
  );
  const board = (
    <section key="board" className="boardPictures-board" aria-labelledby={boardTitle}>
      {isBoardFirst ? (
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
      <BoardGrid
        cards={cards}
        characters={characters}
        format={format}
        fit={fit}
        onLook={onLook}
        look={show.look}
      />
    </section>
  );
  const width = fit.columns * (fit.width + BOARD_GAP.across) - BOARD_GAP.across;
  return (
    <div
      ref={box}
      className={isBoardFirst && fit.whole ? "boardPictures boardPictures-whole" : "boardPictures"}
      style={{ width }}
    >
      {isBoardFirst ? [board, design] : [design, board]}
    </div>
  );
}
