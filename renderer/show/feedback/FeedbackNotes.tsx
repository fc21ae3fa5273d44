/*
 * Lists the sent notes and reports to main which answers and fixes the creator has now seen. On
 * opening it asks for the notes, and each state that arrives passes through `useSeenNotes`, which
 * reports every new answer and remembers its id. That memory keeps an answer marked as new while
 * the list is open, even after main counts it as seen.
 */
import { useEffect, useRef, useState } from "react";
import type { FeedbackState } from "../../../shared/feedback.ts";
import { publishFeedbackState } from "../../app/feedback.ts";
import { useWords } from "../../app/words.ts";
import { Press } from "../../ui/Press.tsx";
import { FeedbackNote } from "./FeedbackNote.tsx";

/** What is shown stays where main does not answer. */
const publishQuietly = (asked: Promise<FeedbackState>): void =>
  void asked.then(publishFeedbackState, () => {});

/** Whoever looks at the notes has seen their answers, and what was fixed. */
function useSeenNotes(state: FeedbackState | null): ReadonlySet<string> {
  const [seen, setSeen] = useState<ReadonlySet<string>>(new Set());
  // A ref, since remembering what was told must not draw the list again.
  const told = useRef(new Set<string>());
  useEffect(() => {
    if (!state) return;
    // With note "a" unseen and nothing remembered, "a" is fresh, gets remembered and is reported.
    // The effect then runs again because `seen` changed, finds nothing fresh and stops there.
    const fresh = state.notes.flatMap(({ id, unseen }) => (unseen && !seen.has(id) ? id : []));
    if (fresh.length > 0) setSeen(new Set([...seen, ...fresh]));
    for (const id of fresh) publishQuietly(mivo.seenFeedback(id));
    for (const id of state.fixedHere) {
      // A fix is told once, and not separately for a note that was already reported as seen.
      if (seen.has(id) || fresh.includes(id) || told.current.has(id)) continue;
      told.current.add(id);
      publishQuietly(mivo.toldFeedbackFixed(id));
    }
  }, [state, seen]);
  return seen;
}

export function FeedbackNotes({
  state,
  onClose,
}: {
  /**
   * While it is null, neither a note nor the line for an empty list is shown.
   */
  state: FeedbackState | null;
  onClose: () => void;
}) {
  const t = useWords();
  const close = useRef<HTMLButtonElement>(null);
  // Runs on opening only, as the empty list of dependencies says.
  useEffect(() => {
    close.current?.focus();
    publishQuietly(mivo.feedback(true));
  }, []);
  const seen = useSeenNotes(state);
  return (
    <>
      <div>
        <p>{t("show:feedback.notesIntro")}</p>
        {state?.notes.length === 0 && (
          <p className="feedbackSheet-empty">{t("show:feedback.empty")}</p>
        )}
        <ul>
          {state?.notes.map((note) => (
            <FeedbackNote key={note.id} note={note} fresh={note.unseen || seen.has(note.id)} />
          ))}
        </ul>
      </div>
      <footer>
        <Press ref={close} onClick={onClose}>
          {t("show:feedback.close")}
        </Press>
      </footer>
    </>
  );
}
