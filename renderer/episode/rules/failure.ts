import type { Take } from "../../../shared/records.ts";
import { newestFirst } from "../../takes/slots.ts";
import { asProviderPut, refusedContentKind } from "../../ui/wording/takes.ts";

/** Why a shot's last take did not come, as far as the model's words tell it. */

export interface FilmFailure {
  take: Take;
  words: string;
  /** By the model's filter. */
  refused: boolean;
  /** The same press may succeed in a few minutes. */
  busy: boolean;
}

const REFUSED_WORDS = /usage guidelines|filtered|content policy|safety|sensitive|moderation/i;
const BUSY_WORDS =
  /high load|overloaded|try again later|rate.?limit|too many requests|capacity|unavailable/i;

/** Nothing once a later take is on its way, has landed or was lost. */
export function lastFailure(takes: readonly Take[]): FilmFailure | undefined {
  const [take] = [...takes].sort(newestFirst);
  if (take?.status !== "failed") return undefined;
  const { error = "", said } = take;
  const told = asProviderPut(error)
    .replace(/""$/, "")
    .trimEnd()
    .replace(/^OpenRouter: failed\s*/i, "");
  const words = said ?? told.replace(/^"|"$/g, "");
  const isBusy = BUSY_WORDS.test(error);
  const refused = REFUSED_WORDS.test(error) || (!isBusy && refusedContentKind(error) !== undefined);
  return { take, words, refused, busy: !refused && isBusy };
}
