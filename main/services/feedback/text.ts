import { FEEDBACK_TEXT_MAX } from "../../../shared/feedback.ts";

/** Characters that nothing shows, but for those that join letters or tell a sign from its picture. */
const UNSEEN = /(?!\u200C|\u200D|\uFE0E|\uFE0F)\p{Default_Ignorable_Code_Point}/gu;
const BLANK = /^[\s\p{Default_Ignorable_Code_Point}]*$/u;
/** Control characters, and halves of characters. */
const NO_TEXT = /(?![\t\n])[\p{Cc}\p{Cs}]/u;

/** A note's or an answer's text as it is sent, kept and shown. Null: it says nothing, too much, or is no text. */
export function feedbackText(value: unknown, most = FEEDBACK_TEXT_MAX): string | null {
  if (typeof value !== "string") return null;
  const text = value.replace(/\r\n?/g, "\n").replace(UNSEEN, "").trim();
  return BLANK.test(text) || NO_TEXT.test(text) || [...text].length > most ? null : text;
}
