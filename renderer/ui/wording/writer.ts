import { translate } from "../../app/words.ts";
import { httpStatusOf, QUOTA } from "./takes.ts";

/** Each refuses a request before anything is made, and so before it costs anything. */
function reasonOf(status: number | undefined, message: string) {
  switch (status) {
    case 401:
      return "common:writerError.keyRefused";
    case 402:
      return "common:writerError.noCredit";
    case 429:
      return QUOTA.test(message) ? undefined : "common:writerError.busy";
    default:
      return undefined;
  }
}

/** Why a run of the writer failed, with what to do where the provider's own words don't tell a creator. */
export function writerErrorText(message: string): string {
  const status = httpStatusOf(message);
  const reason = reasonOf(status, message);
  const [provider = ""] = message.split(` ${status}:`);
  return reason ? translate(reason, { provider }) : message;
}
