/*
 * Shows one sent note with its state, any problem, the answer and the presses to send it again or
 * delete it. Both presses call main and publish the state that comes back, so the note is redrawn
 * from the shared state and not from a local copy. Deleting takes two steps, with `isAsked`
 * switching the footer between the press and its question.
 */
import { useState } from "react";
import type { FeedbackNote as Note } from "../../../shared/feedback.ts";
import { useAttempt } from "../../app/attempt.ts";
import { publishFeedbackState } from "../../app/feedback.ts";
import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { formatShortDate } from "../../ui/dates.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { focusNow, keepFocus } from "../../ui/focus.ts";
import { NewDot } from "../../ui/NewDot.tsx";
import { Press } from "../../ui/Press.tsx";
import "./FeedbackNote.css";

/** How it stands, where its problem does not say that already. */
function noteStateWord({ gone, delivery, status = "received" }: Note) {
  // The order counts: a note that is gone is told as gone, however its delivery went. An
  // unconfirmed one gets no word, because its problem is told below, and a delivered one without a
  // status counts as received.
  if (gone) return "gone";
  if (delivery === "sending") return "sending";
  return delivery === "unconfirmed" ? undefined : status;
}

/** A note that was sent, and what came back. */
export function FeedbackNote({
  note,
  fresh,
}: {
  /**
   * The parent replaces it whenever a new state is published.
   */
  note: Note;
  /** What came back is new to the creator. */
  fresh: boolean;
}) {
  const { id, kind, text, at, delivery, problem, reply, fixedIn, reference } = note;
  const t = useWords();
  const toast = useToast();
  // One `busy` serves both actions, and `isAsked` tells them apart: with the question open, the
  // deleting press shows it and sending again is merely disabled.
  const { attempt, busy } = useAttempt();
  const [isAsked, setAsked] = useState(false);
  const standing = noteStateWord(note);

  const sendAgain = () =>
    attempt(async () => publishFeedbackState((await mivo.resendFeedback(id)).state));

  // The answer is checked instead of taken for a success: if the note is still in the returned
  // state, a toast says that it was not deleted.
  async function remove(): Promise<void> {
    await attempt(async () => {
      const { state } = await mivo.deleteFeedback(id);
      publishFeedbackState(state);
      const isThere = state.notes.some((one) => one.id === id);
      if (isThere) toast(t("show:feedback.deleteFailed"), "caution");
    });
    // Comes after the attempt, so that the question and its busy press stay up while main works.
    setAsked(false);
  }

  // A tabIndex of -1 lets code focus the item without making it a stop for the Tab key.
  return (
    <li ref={keepFocus} tabIndex={-1} className="feedbackNote">
      <header>
        <h3>{t(`show:feedback.kind.${kind}`)}</h3>
        <span>
          {joinWithDots([formatShortDate(at), standing && t(`show:feedback.state.${standing}`)])}
        </span>
        <span className="feedbackNote-reference">
          {t("show:feedback.reference", { reference })}
        </span>
      </header>
      <p>{text}</p>
      {delivery === "unconfirmed" && problem && (
        <p role="status" className="feedbackNote-problem">
          {t(`show:feedback.problem.${problem}`)}
        </p>
      )}
      {reply && (
        <section>
          <h4>
            {fresh && <NewDot />}
            {t("show:feedback.answer", { when: formatShortDate(reply.at) })}
          </h4>
          <p>{reply.text}</p>
        </section>
      )}
      <footer>
        {fixedIn && <span>{t("show:feedback.fixedIn", { version: fixedIn })}</span>}
        {delivery === "unconfirmed" && problem && problem !== "refused" && (
          <Press small busy={busy && !isAsked} disabled={busy && isAsked} onClick={sendAgain}>
            {t("show:feedback.sendAgain")}
          </Press>
        )}
        {delivery !== "sending" && !isAsked && (
          <Press look="quiet" small disabled={busy} onClick={() => setAsked(true)}>
            {t("show:feedback.delete")}
          </Press>
        )}
        {delivery !== "sending" && isAsked && (
          <>
            <span>{t("show:feedback.deleteAsk")}</span>
            <Press small busy={busy} onClick={remove}>
              {t("show:feedback.deleteYes")}
            </Press>
            <Press ref={focusNow} look="quiet" small onClick={() => setAsked(false)}>
              {t("show:feedback.deleteNo")}
            </Press>
          </>
        )}
      </footer>
    </li>
  );
}
