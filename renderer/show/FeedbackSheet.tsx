import { useState } from "react";
import type { FeedbackFrom, FeedbackKind, FeedbackRoom } from "../../shared/feedback.ts";
import { publishFeedbackState } from "../app/feedback.ts";
import { marked } from "../app/marks.ts";
import { useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Dialog } from "../ui/Dialog.tsx";
import { TextArea } from "../ui/Field.tsx";
import { Press } from "../ui/Press.tsx";
import { bridgeErrorText } from "../ui/wording/refusals.ts";

/** A note to the maker. */
export function FeedbackSheet({
  from,
  room,
  start = "broke",
  onClose,
}: {
  from: FeedbackFrom;
  room: FeedbackRoom;
  start?: FeedbackKind;
  /** Opens on the notes that were sent. */
  notes?: boolean;
  onClose: () => void;
}) {
  const { toast } = useStore();
  const t = useWords();
  const [text, setText] = useState("");
  const [sending, setSending] = useState(false);

  async function send(): Promise<void> {
    setSending(true);
    try {
      const { state } = await mivo.sendFeedback({ kind: start, text, from, room, details: false });
      publishFeedbackState(state);
      toast(t("show:feedback.sent"), "ok");
      onClose();
    } catch (error) {
      toast(bridgeErrorText(error), "error");
      setSending(false);
    }
  }

  return (
    <Dialog labelledBy="feedback-title" onCancel={onClose}>
      <header>
        <h2 id="feedback-title">{t("show:feedback.title")}</h2>
      </header>
      <div>
        <TextArea
          aria-label={t("show:feedback.noteLabel")}
          placeholder={t(`show:feedback.placeholder.${start}`)}
          value={text}
          readOnly={sending}
          onChange={(event) => setText(event.currentTarget.value)}
          {...marked("autofocus")}
        />
      </div>
      <footer>
        <Press look="quiet" onClick={onClose}>
          {t("show:feedback.cancel")}
        </Press>
        <Press disabled={!text.trim()} busy={sending} onClick={send}>
          {t("show:feedback.send")}
        </Press>
      </footer>
    </Dialog>
  );
}
