import { useState } from "react";
import type { FeedbackFrom, FeedbackKind, FeedbackRoom } from "../../shared/feedback.ts";
import { useFeedbackState } from "../app/feedback.ts";
import { useWords } from "../app/words.ts";
import { Dialog } from "../ui/Dialog.tsx";
import { NewDot } from "../ui/NewDot.tsx";
import { Press } from "../ui/Press.tsx";
import { FeedbackNotes } from "./feedback/FeedbackNotes.tsx";
import { FeedbackWrite } from "./feedback/FeedbackWrite.tsx";
import "./FeedbackSheet.css";

/** Notes to the maker: one that is written, or those that were sent, with their answers. */
export function FeedbackSheet({
  from,
  room,
  start,
  notes = false,
  onClose,
}: {
  from: FeedbackFrom;
  room: FeedbackRoom;
  start?: FeedbackKind;
  /** Opens on the notes that were sent. */
  notes?: boolean;
  onClose: () => void;
}) {
  const t = useWords();
  const [state] = useFeedbackState();
  const [isReading, setReading] = useState(notes);
  const count = state?.notes.length ?? 0;
  return (
    <Dialog className="feedbackSheet" labelledBy="feedback-title" onCancel={onClose}>
      <header>
        <h2 id="feedback-title">
          {isReading ? t("show:feedback.yourNotes") : t("show:feedback.title")}
        </h2>
        {(isReading || count > 0) && (
          <Press look="quiet" onClick={() => setReading(!isReading)}>
            {isReading ? t("show:feedback.write") : t("show:feedback.yourNotesCount", { count })}
            {!isReading && state && state.unseen > 0 && <NewDot />}
          </Press>
        )}
      </header>
      {isReading ? (
        <FeedbackNotes state={state} onClose={onClose} />
      ) : (
        <FeedbackWrite
          from={from}
          room={room}
          {...(start && { start })}
          state={state}
          onSent={() => setReading(true)}
          onClose={onClose}
        />
      )}
    </Dialog>
  );
}
