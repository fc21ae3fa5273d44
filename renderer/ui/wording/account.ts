import { PROVIDERS } from "../../../shared/catalog/providers.ts";
import { literally } from "../../../shared/words.ts";
import { translate } from "../../app/words.ts";

/** While account details are hidden, no sentence shows a balance or quotes what a provider answered. */

/** The longest first, or "BytePlus" would match the start of "BytePlus ModelArk". */
const NAMES = [...new Set(PROVIDERS.flatMap(({ name, short }) => [name, short]))]
  .sort((one, other) => other.length - one.length)
  .map(literally)
  .join("|");

const QUOTED = new RegExp(`^(${NAMES})(?: \\d{3}| refused this request \\(\\d{3}\\))?: (.*)$`, "s");

/** Main's own sentences about a provider, which tell nothing of the account. */
const BILLED = `\\. The request may have been billed; check your (?:${NAMES}) account before trying again`;
const OWN_WORDS = new RegExp(
  `^(?:${[
    "could not reach the service(?:; nothing was sent)?",
    "image parts in text runs require OpenRouter",
    "the answer was lost after the request left",
    `the answer was lost after sending(?:; check the account before trying again|${BILLED})`,
    `the (?:media )?answer was cut off(?: before its end|${BILLED})?`,
    "the connection dropped during the answer",
    "the music answer was incomplete",
    "the music stream was cut off",
  ].join("|")})\\.$`,
);

const tellsBalance = (text: string): boolean =>
  /not enough for|pas assez pour/.test(text) && /\b\d{1,2}:\d{2}\b/.test(text);

export function hideAccountWords(text: string, hidden: boolean): string {
  if (!hidden) return text;
  const [, provider, answer = ""] = QUOTED.exec(text) ?? [];
  if (provider) {
    return OWN_WORDS.test(answer) ? text : translate("common:account.answerHidden", { provider });
  }
  return tellsBalance(text) ? translate("common:account.balanceHidden") : text;
}
