import { type MouseEvent, memo, useEffect, useId, useRef } from "react";
import type { Character, FormatId, Shot } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { isFocusLost } from "../../ui/focus.ts";
import { speakerName } from "../rules/speakers.ts";
import { DevelopingPicture } from "../ui/DevelopingPicture.tsx";
import { FrameBox } from "../ui/FrameBox.tsx";
import { scrollMotion } from "../ui/motion.ts";
import { PosterImage } from "../ui/PosterImage.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { Slate } from "../ui/Slate.tsx";
import { TileBadge } from "../ui/TileBadge.tsx";
import { quotedLine } from "../ui/takeWords.ts";
import type { BoardCardView } from "./boardView.ts";
import "./BoardCard.css";

/** A shot on the board: its picture, or what is to be drawn, and what is said in it. */
export const BoardCard = memo(function BoardCard({
  card: { shot, n, item, picture },
  characters,
  format,
  look,
  selected,
  compact,
  onSelect,
  onLook,
}: {
  card: BoardCardView;
  characters: readonly Character[];
  format: FormatId;
  look: string | undefined;
  selected: boolean;
  compact: boolean;
  onSelect(shotId: string | undefined): void;
  /** Shows the picture large. */
  onLook(shotId: string): void;
}) {
  const t = useWords();
  const captionId = useId();
  const press = useRef<HTMLButtonElement>(null);
  const { shown } = picture;
  const isEmpty = !shown && !item.running;

  useEffect(() => {
    const card = press.current;
    if (!selected || !card) return;
    card.scrollIntoView({ block: "nearest", behavior: scrollMotion() });
    // What put the shot down has gone with it.
    return () => {
      if (isFocusLost()) card.focus({ preventScroll: true });
    };
  }, [selected]);

  function onClick({ detail }: MouseEvent): void {
    // The second press of a double-click takes nothing back.
    if (detail < 2) onSelect(selected ? undefined : shot.id);
  }
  function onDoubleClick(): void {
    if (!shown) return;
    onSelect(shot.id);
    onLook(shot.id);
  }

  return (
    <button
      ref={press}
      type="button"
      className={joinClasses("boardCard", compact && "boardCard-compact")}
      aria-label={t("episode:board.shot", { n })}
      aria-describedby={captionId}
      aria-pressed={selected}
      onClick={onClick}
      onDoubleClick={onDoubleClick}
    >
      <FrameBox format={format} empty={isEmpty}>
        {shown && <PosterImage path={shown} />}
        {!shown && item.running && <DevelopingPicture look={look} />}
        {isEmpty && (
          <span className="boardCard-words">
            <small>{t("episode:board.notDrawn")}</small>
            <span>{shot.description}</span>
          </span>
        )}
        <Slate n={n} />
        <CardBadge card={{ item, picture }} />
      </FrameBox>
      <span className="boardCard-caption" id={captionId}>
        <CardCaption shot={shot} characters={characters} drawn={shown !== undefined} />
      </span>
    </button>
  );
});

function CardBadge({ card: { item, picture } }: { card: Pick<BoardCardView, "item" | "picture"> }) {
  const t = useWords();
  if (picture.running) {
    return (
      <TileBadge>
        <RunningTakeStatus take={picture.running} />
      </TileBadge>
    );
  }
  if (picture.shown && item.outOfDate) {
    return <TileBadge tone="caution">{t("episode:board.outOfDate")}</TileBadge>;
  }
  if (!picture.lost && !picture.failed) return null;
  const missed = t(picture.lost ? "episode:board.lost" : "episode:board.failed");
  return <TileBadge tone="caution">{missed}</TileBadge>;
}

/** Who speaks, and the words. What nobody says and nobody has drawn stands in the frame already. */
function CardCaption({
  shot,
  characters,
  drawn,
}: {
  shot: Shot;
  characters: readonly Character[];
  drawn: boolean;
}) {
  const t = useWords();
  const words = lineText(shot);
  if (!words) {
    return (
      <>
        <small>{t("episode:board.noLine")}</small>
        {drawn && <span>{shot.description}</span>}
      </>
    );
  }
  return (
    <>
      <small>{speakerName(t, shot, characters)}</small>
      <span>{quotedLine(words)}</span>
    </>
  );
}
