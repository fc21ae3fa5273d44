/*
 * Lets the creator write a note, keeps it as an unsent draft while it is typed, and sends it. The
 * draft lives in two places: the shared `unsentFeedback`, which outlives the sheet, and the local
 * `written`, which takes over once the shared one is cleared. Sending clears the shared draft
 * first and puts it back if main fails. A successful answer is published before `onSent` is
 * called.
 */
import { useEffect, useId, useRef, useState } from "react";
import {
  FEEDBACK_KINDS,
  FEEDBACK_TEXT_MAX,
  type FeedbackDraft,
  type FeedbackKind,
  type FeedbackState,
} from "../../../shared/feedback.ts";
import { publishFeedbackState } from "../../app/feedback.ts";
import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { Choice } from "../../ui/Choice.tsx";
import { joinClasses } from "../../ui/classes.ts";
import { keyOf } from "../../ui/keys.ts";
import { Leaf } from "../../ui/Leaf.tsx";
import { Press } from "../../ui/Press.tsx";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import {
  clearUnsentFeedback,
  keepUnsentFeedback,
  unsentFeedback,
  type WrittenNote,
} from "./unsentFeedback.ts";
import { WhatIsSent } from "./WhatIsSent.tsx";

/** From here on, the sheet counts the characters that are left. */
const FEEDBACK_COUNTER_FROM = 400;

export function FeedbackWrite({
  from,
  room,
  start = "broke",
  state,
  onSent,
  onClose,
}: Pick<FeedbackDraft, "from" | "room"> & {
  /** The kind of note to begin with. */
  start?: FeedbackKind | undefined;
  /**
   * Only handed on to the account of what is sent.
   */
  state: FeedbackState | null;
  onSent: () => void;
  onClose: () => void;
}) {
  const toast = useToast();
  const t = useWords();
  const counterId = useId();
  const kindId = useId();
  const field = useRef<HTMLTextAreaElement>(null);
  // Focuses the text once, when the sheet opens.
  useEffect(() => field.current?.focus(), []);

  const unsent = unsentFeedback.use();
  // An unsent note comes before `start`, which only sets the kind of a fresh one.
  const [written, setWritten] = useState<WrittenNote>(
    unsent ?? { kind: start, words: "", details: false },
  );
  const [sending, setSending] = useState(false);
  // One that could not be sent may come back while this sheet is open already.
  const note = unsent ?? written;
  const { kind, words, details } = note;

  // Merges into the note that is shown, not into `written`, so that a change to a note that came
  // back keeps its other members.
  function write(change: Partial<WrittenNote>): void {
    const next = { ...note, ...change };
    setWritten(next);
    keepUnsentFeedback(next);
  }

  // Spreading counts code points, so a character that takes two units in a string counts as one.
  const left = FEEDBACK_TEXT_MAX - [...words].length;
  // The count appears at exactly 400 left, and not yet at 401.
  const counts = left <= FEEDBACK_COUNTER_FROM;
  // Text over the limit can still be typed and is not cut. It only blocks sending, while the
  // counter stays at 0.
  const canSend = words.trim() !== "" && left >= 0 && !sending;

  async function send(): Promise<void> {
    // The shortcut gets here without the press and its disabled state, so the check is made again.
    if (!canSend) return;
    setSending(true);
    // Must come along with the clearing below: once the shared draft is gone, the field shows
    // `written`, which may be older than a note that came back.
    setWritten(note);
    clearUnsentFeedback();
    // Makes all line ends alike and drops outer blanks: "a\r\nb\r" is sent as "a\nb".
    const text = words.replace(/\r\n?/g, "\n").trim();
    try {
      const answer = await mivo.sendFeedback({ kind, text, from, room, details });
      // An answer may bring a note that is not delivered yet. It gets no toast, but is published
      // and ends the writing all the same.
      if (answer.note.delivery === "sent") toast(t("show:feedback.sent"));
      publishFeedbackState(answer.state);
      onSent();
    } catch (error) {
      // The sheet can be closed and used again while main works, so a draft begun meanwhile is not
      // overwritten by the failed one.
      if (!unsentFeedback.get()) unsentFeedback.set(note);
      // Only a failure opens the field again. After a success it stays locked while `onSent` takes
      // over.
      setSending(false);
      const told = bridgeErrorText(error);
      // This one failure is recognised by its wording and told in the sheet's own words; others
      // are told as they come.
      toast(told.includes("could not keep") ? t("show:feedback.notKept") : told, "error");
    }
  }

  return (
    <>
      <div>
        <p>{t("show:feedback.intro")}</p>
        <h3 id={kindId}>{t("show:feedback.kindLabel")}</h3>
        <Choice
          look="chips"
          labelledBy={kindId}
          options={FEEDBACK_KINDS.map((value) => ({
            value,
            words: t(`show:feedback.kind.${value}`),
          }))}
          value={kind}
          disabled={sending}
          onChange={(chosen) => write({ kind: chosen })}
        />
        <Leaf
          ref={field}
          label={t("show:feedback.noteLabel")}
          aside={
            <output id={counterId} className={joinClasses(left < 0 && "feedbackSheet-over")}>
              {counts && t("show:feedback.left", { count: Math.max(0, left) })}
            </output>
          }
          aria-describedby={counts ? counterId : undefined}
          rows={6}
          placeholder={t(`show:feedback.placeholder.${kind}`)}
          value={words}
          readOnly={sending}
          onChange={(event) => write({ words: event.currentTarget.value })}
          onKeyDown={(event) => {
            // Other keys keep their normal effect, so a plain Enter still begins a new line.
            if (keyOf(event) !== "Mod+Enter") return;
            event.preventDefault();
            void send();
          }}
        />
        <CheckBox
          checked={details}
          disabled={sending}
          hint={t("show:feedback.detailsHint")}
          onChange={(on) => write({ details: on })}
        >
          {t("show:feedback.details")}
        </CheckBox>
        <WhatIsSent kind={kind} details={details} room={room} state={state} />
      </div>
      <footer>
        <Press look="quiet" onClick={onClose}>
          {t("show:feedback.cancel")}
        </Press>
        <Press look="go" disabled={!canSend && !sending} busy={sending} onClick={send}>
          {sending ? t("show:feedback.sending") : t("show:feedback.send")}
        </Press>
      </footer>
    </>
  );
}
