import { own } from "../../../shared/values.ts";
import { translate } from "../../app/words.ts";
import { bridgeErrorText } from "./refusals.ts";
import { accountRefusal } from "./takes.ts";

/** Main's own sentences, behind the name of the service that was asked. */
const SENTENCES = {
  "could not reach the service.": "common:takeError.not_reached",
  "the answer was lost after the request left.": "common:writerError.dropped",
  "the connection dropped during the answer.": "common:writerError.dropped",
  "the answer was cut off before its end.": "common:writerError.cutOff",
  "other requests hold the credit.": "common:writerError.creditHeld",
  "a limit that somebody set is reached.": "common:writerError.limitSet",
  "the key holds characters that no request can carry; nothing was sent. Paste the key again.":
    "common:takeError.unusable_key",
} as const;

const MAYBE_PROCESSED = " — the request may have been processed.";

/** Why a run of the writer failed, with what to do where the provider's own words don't tell a creator. */
export function writerErrorText(message: string): string {
  const [, provider = "", told = ""] = /^([^:]*?)(?: \d{3})?: (.*)$/s.exec(message) ?? [];
  const refusal = accountRefusal(message);
  // Of a quota, only the provider's own words tell which, and until when.
  if (refusal && refusal !== "quota") {
    return translate(`common:writerError.${refusal}`, { provider });
  }
  const sentence = own(SENTENCES, told);
  if (sentence) return translate(sentence, { provider });
  if (message.endsWith(MAYBE_PROCESSED)) {
    const why = message.slice(0, -MAYBE_PROCESSED.length);
    return translate("common:writerError.maybeProcessed", { why });
  }
  return bridgeErrorText(message);
}
