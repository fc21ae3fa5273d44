import type { Translate } from "../../app/words.ts";
import { formatUsdWhole } from "../../ui/money.ts";
import type { EpisodeMoney } from "../stepProps.ts";

/** Why a press is off whose price would take the episode past its ceiling. */
export const whyOver = (
  t: Translate,
  { ceiling, over }: EpisodeMoney,
  usd: number | null,
): string | undefined =>
  over(usd) ? t("episode:money.overCeiling", { usd: formatUsdWhole(ceiling) }) : undefined;
