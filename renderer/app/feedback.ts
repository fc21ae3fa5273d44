import { useEffect } from "react";
import type { FeedbackState } from "../../shared/feedback.ts";
import { createModuleStore } from "./moduleStore.ts";

/** The creator's notes to the maker, as main last told them. */

const feedback = createModuleStore<FeedbackState | null>(null);

/** Every answer of main's about a note holds the whole state: it is shown wherever notes are. */
export const publishFeedbackState = feedback.set;

export function useFeedbackState(): [FeedbackState | null, typeof publishFeedbackState] {
  useEffect(() => {
    mivo.feedback().then(publishFeedbackState, () => {
      // What was known stays.
    });
    return mivo.onFeedback(publishFeedbackState);
  }, []);
  return [feedback.use(), publishFeedbackState];
}
