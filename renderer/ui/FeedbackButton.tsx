/*
 * Draws a press that opens the feedback sheet and changes with the count of unseen answers in the
 * shared feedback state. A count above zero adds the dot, goes into the spoken name and opens the
 * sheet with `notes: true`.
 */
import { useFeedbackState } from "../app/feedback.ts";
import { openFeedback } from "../app/sheets.ts";
import { useWords } from "../app/words.ts";
import { joinClasses } from "./classes.ts";
import { FeedbackIcon } from "./icons.ts";
import { NewDot } from "./NewDot.tsx";
import { Press } from "./Press.tsx";
import "./FeedbackButton.css";

/** In a bar. Where that is narrow, the compact one leaves it, unless an answer waits. */
export function FeedbackButton({ compact, className }: { compact?: boolean; className?: string }) {
  const [feedback] = useFeedbackState();
  const t = useWords();
  const unseen = feedback?.unseen ?? 0;
  const name = unseen > 0 ? t("show:bar.feedbackNew", { count: unseen }) : t("show:bar.feedback");
  // With `compact` set, 0 unseen makes it spare and 1 does not, though its words stay hidden
  // either way.
  const isSpare = compact && unseen === 0;
  return (
    <Press
      look="quiet"
      className={joinClasses("feedbackButton", isSpare && "feedbackButton-spare", className)}
      {...((compact || unseen > 0) && { "aria-label": name })}
      {...(compact && { title: name })}
      onClick={() => openFeedback({ from: "bar", ...(unseen > 0 && { notes: true }) })}
    >
      <FeedbackIcon />
      {!compact && t("show:bar.feedback")}
      {unseen > 0 && <NewDot />}
    </Press>
  );
}
