import { takeModelName } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { takeMoney } from "../../../shared/takes/money.ts";
import { translate } from "../../app/words.ts";
import {
  knownErrorText,
  ownErrorText,
  refusedContentKind,
  takeErrorText,
} from "../../ui/wording/takes.ts";
import type { FilmFailure } from "../rules/failure.ts";

/**
 * Why a clip did not come. Where the model's words are known, the film step has sentences of its own: they say that
 * nothing was billed, so they stand only where that is so.
 */
export function failureWords(
  { take, words, refused, busy }: FilmFailure,
  catalog: Catalog | undefined,
  hideAccount: boolean,
): string {
  const own = ownErrorText(take);
  if (own) return own;
  const isKnown = refused || busy;
  const content = refusedContentKind(take.error ?? "");
  if (isKnown && takeMoney(take).code === "not_billed" && (busy || content !== "ip")) {
    const model = takeModelName(take, catalog);
    if (busy) return translate("episode:film.busy", { model });
    return content === "face"
      ? translate("episode:film.refused", { model })
      : translate("episode:film.refusedContent", { model });
  }
  const told = isKnown || hideAccount ? takeErrorText(take) : knownErrorText(take);
  if (told) return told;
  return words
    ? translate("episode:film.failed", { why: words })
    : translate("episode:film.reelFailed");
}
