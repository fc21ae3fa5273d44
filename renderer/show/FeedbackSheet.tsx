/*
 * Shows one of two sides in a dialog: the field for a new note, or the notes that were sent. The
 * opening decides which side comes first, the button in the head switches between them, and a note
 * that was sent turns to the list. Both sides get the same feedback state.
 */
import { useEffect, useState } from "react";
import { useFeedbackState } from "../app/feedback.ts";
import type { FeedbackOpening } from "../app/sheets.ts";
import { useWords } from "../app/words.ts";
import { Dialog } from "../ui/Dialog.tsx";
import { NewDot } from "../ui/NewDot.tsx";
import { Press } from "../ui/Press.tsx";
import { FeedbackNotes } from "./feedback/FeedbackNotes.tsx";
import { FeedbackWrite } from "./feedback/FeedbackWrite.tsx";
import "./FeedbackSheet.css";

/** Notes to the maker: one that is written, or those that were sent, with their answers. */
export function FeedbackSheet({
  opening,
  onClose,
}: {
  /** Another one turns to what it asks for. */
  opening: FeedbackOpening;
  onClose: () => void;
}) {
  const { from, room, start } = opening;
  const t = useWords();
  const [state] = useFeedbackState();
  const [isReading, setReading] = useState(opening.notes === true);
  // Runs for each new `opening` object, even one with the same members, so a second request for
  // the notes turns the sheet again after the reader has switched away. Depending on
  // `opening.notes` alone would miss that.
  useEffect(() => setReading(opening.notes === true), [opening]);
  // Counts as 0 until the state is there. The button to the notes is then left out, while the way
  // back from them stays.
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
          start={start}
          state={state}
          onSent={() => setReading(true)}
          onClose={onClose}
        />
      )}
    </Dialog>
  );
}
