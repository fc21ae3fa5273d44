import { useId } from "react";
import { useWords } from "../../app/words.ts";
import { keepFocus } from "../../ui/focus.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { useNote } from "../state/notes.ts";
import { CeilingNotice } from "../ui/CeilingNotice.tsx";
import type { ChangeNote } from "../ui/ChangeNoteBox.tsx";
import { MaybeBilledNote } from "../ui/MaybeBilledNote.tsx";
import { NoteField } from "../ui/NoteField.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { whyOver } from "../ui/whyOver.ts";
import type { BoardActs, BoardCardView } from "./boardView.ts";
import { FailedPictureNote } from "./FailedPictureNote.tsx";
import "./PictureDecision.css";

/** Draws a shot, or draws it again: as it is told by then, or with one thing changed. */
export function PictureDecision({
  card: { n, item, picture },
  acts,
  writable,
  waits,
  usd,
  ask,
  productionId,
  looking,
}: {
  card: BoardCardView;
  acts: BoardActs;
  writable: boolean;
  /** Why its turn has not come. */
  waits: string | undefined;
  usd: number | null;
  ask: ChangeNote | undefined;
  productionId: string;
  /** The picture is open large, with a box of its own for what should change. */
  looking: boolean;
}) {
  const t = useWords();
  const belowId = useId();
  const { shown, running, lost, failed, newest } = picture;
  const { money, busy } = acts;
  const [note, setNote] = useNote({ productionId, of: item.key, newest });
  const withNote = note.trim() === "" ? undefined : ask;
  const price = withNote ? withNote.usd : usd;
  const isOver = money.over(price);
  const isOff = busy || waits !== undefined || isOver;
  const isWaiting = waits !== undefined && !shown;
  if (!writable && !lost && !failed && !isWaiting) return null;

  function draw(): void {
    if (item.running || isOff || typeof price !== "number") return;
    if (withNote) withNote.onSend(note);
    else acts.draw(item, item.done);
  }
  const redraw = withNote ? t("episode:board.redrawWith") : t("episode:board.redrawThis");
  return (
    <section
      ref={keepFocus}
      tabIndex={-1}
      className="pictureDecision"
      aria-label={t("episode:board.decision", { n })}
    >
      {lost && !item.running && <MaybeBilledNote take={lost} />}
      {failed && !item.running && <FailedPictureNote take={failed} />}
      {isWaiting && <p className="pictureDecision-waits">{waits}</p>}
      {ask && !looking && (
        <div className="pictureDecision-change">
          <NoteField
            label={ask.label}
            placeholder={ask.placeholder}
            rows={2}
            aria-describedby={belowId}
            note={note}
            onNote={setNote}
            onSend={() => withNote && draw()}
          />
          {isOver ? <CeilingNotice id={belowId} money={money} /> : <p id={belowId}>{ask.hint}</p>}
        </div>
      )}
      {writable && (
        <div className="pictureDecision-press">
          {running && <RunningTakeStatus take={running} />}
          {!item.running && (
            <PricedButton
              usd={price}
              waiting={busy}
              disabled={waits !== undefined || isOver}
              title={waits ?? whyOver(t, money, price ?? null)}
              onPress={draw}
            >
              {item.done ? redraw : t("episode:board.drawThis")}
            </PricedButton>
          )}
          {shown && item.outOfDate && !item.running && <span>{t("episode:board.outOfDate")}</span>}
        </div>
      )}
    </section>
  );
}
