import { translate } from "../../app/words.ts";
import { accountRefusal } from "./takes.ts";

/** Why a run of the writer failed, with what to do where the provider's own words don't tell a creator. */
export function writerErrorText(message: string): string {
  const refusal = accountRefusal(message);
  // Of a quota, only the provider's own words tell which, and until when.
  if (!refusal || refusal === "quota") return message;
  const [provider = ""] = message.split(/ \d{3}:/);
  return translate(`common:writerError.${refusal}`, { provider });
}
