import type { FeedbackDraft } from "../../../shared/feedback.ts";
import { createModuleStore } from "../../app/moduleStore.ts";

export interface WrittenNote extends Pick<FeedbackDraft, "kind" | "details"> {
  words: string;
}

/** The note that was written and not sent, until the window closes. */
export const unsentFeedback = createModuleStore<WrittenNote | null>(null);

export const keepUnsentFeedback = (note: WrittenNote): void =>
  unsentFeedback.set(note.words.trim() ? note : null);

export const clearUnsentFeedback = (): void => unsentFeedback.set(null);
