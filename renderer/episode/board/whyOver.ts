import type { Translate } from "../../app/words.ts";
import { formatUsdWhole } from "../../ui/money.ts";
import type { BoardActs } from "./boardView.ts";

/** Why a press is off whose price would take the episode past its ceiling. */
export const whyOver = (
  t: Translate,
  { money: { ceiling }, over }: BoardActs,
  usd: number | null,
): string | undefined =>
  ceiling !== undefined && over(usd)
    ? t("episode:money.overCeiling", { usd: formatUsdWhole(ceiling) })
    : undefined;
