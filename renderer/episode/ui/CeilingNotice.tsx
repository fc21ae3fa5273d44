import { useWords } from "../../app/words.ts";
import { CautionIcon } from "../../ui/icons.ts";
import { formatUsdWhole } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import type { EpisodeMoney } from "../stepProps.ts";
import "./CeilingNotice.css";

/** Why a press is off: it would take the episode past its ceiling. */
export function CeilingNotice({
  id,
  isOfAnother = false,
  money: { ceiling, change },
}: {
  /** For the press to be described by. */
  id: string;
  /** The press beside it is not off: whatever is made next would pass the ceiling. */
  isOfAnother?: boolean;
  money: Pick<EpisodeMoney, "ceiling" | "change">;
}) {
  const t = useWords();
  const words = isOfAnother ? "episode:money.anotherOverCeiling" : "episode:money.overCeiling";
  return (
    <p className="ceilingNotice" id={id}>
      <CautionIcon />
      <span>
        {t(words, { usd: formatUsdWhole(ceiling) })}{" "}
        <Press look="text" onClick={change}>
          {t("episode:money.changeCeiling")}
        </Press>
      </span>
    </p>
  );
}
