import { useWords } from "../../app/words.ts";
import { CautionIcon } from "../../ui/icons.ts";
import { formatUsdWhole } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import type { EpisodeMoney } from "../stepProps.ts";
import "./CeilingNotice.css";

/** Why a press is off: it would take the episode past its ceiling. */
export function CeilingNotice({
  id,
  money: { ceiling, change },
}: {
  /** For the press to be described by. */
  id: string;
  money: Pick<EpisodeMoney, "ceiling" | "change">;
}) {
  const t = useWords();
  return (
    <p className="ceilingNotice" id={id}>
      <CautionIcon />
      <span>
        {t("episode:money.overCeiling", { usd: formatUsdWhole(ceiling) })}{" "}
        <Press look="text" onClick={change}>
          {t("episode:money.changeCeiling")}
        </Press>
      </span>
    </p>
  );
}
