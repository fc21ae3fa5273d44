import { useWords } from "../app/words.ts";
import { formatUsdUp } from "./money.ts";
import "./PriceChip.css";

/** The price on a paid press. Nothing for a free one, nor for one that nobody knows and no text stands for. */
export function PriceChip({
  usd,
  upTo,
  unknown,
}: {
  usd: number | null | undefined;
  /** It may cost less. */
  upTo?: boolean;
  unknown?: string;
}) {
  const t = useWords();
  const known = typeof usd === "number" && Number.isFinite(usd) && usd >= 0;
  const price = known
    ? `${upTo ? `${t("common:units.usdUpTo")} ` : ""}${formatUsdUp(usd)}`
    : unknown;
  if (usd === 0 || !price) return null;
  return (
    <span className="price">
      <span className="unseen"> · </span>
      {price}
    </span>
  );
}
