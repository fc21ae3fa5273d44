/*
 * Keeps a single feedback note under the key "feedback", with null for no note.
 */
import type { FeedbackDraft } from "../../../shared/feedback.ts";
import { createKeptStore } from "../../app/keptStore.ts";

export interface WrittenNote extends Pick<FeedbackDraft, "kind" | "details"> {
  words: string;
}

/** The note that was written and not sent. */
export const unsentFeedback = createKeptStore<WrittenNote | null>("feedback", null);

/**
 * A note of blank words is stored as null, which drops its kind and details too; otherwise its
 * words stay untrimmed.
 */
export const keepUnsentFeedback = (note: WrittenNote): void =>
  unsentFeedback.set(note.words.trim() ? note : null);

export const clearUnsentFeedback = (): void => unsentFeedback.set(null);
