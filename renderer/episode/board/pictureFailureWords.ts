import type { Take } from "../../../shared/records.ts";
import { takeMoney } from "../../../shared/takes/money.ts";
import { translate } from "../../app/words.ts";
import { knownErrorText, refusedContentKind, takeErrorText } from "../../ui/wording/takes.ts";
import { lastFailure } from "../rules/failure.ts";

/** Why a picture did not come. What its provider said of the content helps to describe it otherwise. */
export function pictureFailureWords(take: Take, hideAccount: boolean): string {
  const { words = "", refused = false } = lastFailure([take]) ?? {};
  const isSaidElse = refusedContentKind(take.error ?? "") !== undefined;
  if (refused && !isSaidElse && takeMoney(take).code === "not_billed") {
    const why = hideAccount ? "" : words;
    return translate("episode:board.refusedContent", { why }).trim();
  }
  const told = hideAccount ? takeErrorText(take) : knownErrorText(take);
  if (told) return told;
  return words
    ? translate("episode:board.failedWhy", { why: words })
    : translate("episode:board.failed");
}
