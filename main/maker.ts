import { parseAddress } from "./providers/addresses.ts";

/** Where Mivo's maker is found: settings of the build. What is not known yet ends in ".invalid". */

export const SITE = "https://mivo.invalid";

/** The page that answers questions, by the desk's language. */
export const QUESTIONS = { en: `${SITE}/questions`, fr: `${SITE}/fr/questions` };

/** The folder that new versions come from. */
export const FEED_URL = "https://updates.mivo.invalid/desk";

/** The service that takes the creators' notes, and answers them. */
export const FEEDBACK_URL = "https://feedback.mivo.invalid";

/** The monthly usage counts. Without a project key there are none. */
export const STATS = {
  host: "https://eu.i.posthog.com",
  key: "",
  /** Whom creators write to, to have the counts of an id erased. */
  erasure: "privacy@mivo.invalid",
  /** The page that explains the numbers. */
  numbers: `${SITE}/numbers`,
};

/** Whether anybody can be reached there. */
export function isKnown(address: string): boolean {
  const host = parseAddress(address)?.hostname;
  return host !== undefined && !host.endsWith(".invalid");
}
