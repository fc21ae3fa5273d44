/*
 * Connects the feedback channels to the service, whose methods are passed on without their object.
 */
import { CHANNELS } from "../../../shared/bridge.ts";
import type { Feedback } from "../../services/feedback/feedback.ts";
import type { Handle } from "../gate/gate.ts";

/** The window's calls about the creator's notes to the maker. */
export function answerFeedback(handle: Handle, feedback: Feedback): void {
  // Just a literal true asks for a refresh; any other value gets the state already at hand.
  handle(CHANNELS.feedback, (refresh) =>
    refresh === true ? feedback.refresh() : feedback.state(),
  );
  handle(CHANNELS.sendFeedback, feedback.send);
  handle(CHANNELS.resendFeedback, feedback.sendAgain);
  handle(CHANNELS.deleteFeedback, feedback.remove);
  handle(CHANNELS.seenFeedback, feedback.seen);
  handle(CHANNELS.toldFeedbackFixed, feedback.toldFixed);
}
