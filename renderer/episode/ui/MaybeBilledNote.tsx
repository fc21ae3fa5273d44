import { providerName } from "../../../shared/catalog/providers.ts";
import type { Take } from "../../../shared/records.ts";
import { takeMoney } from "../../../shared/takes/money.ts";
import { useWords } from "../../app/words.ts";
import { formatUsd } from "../../ui/money.ts";
import { uncertainTakeText } from "../../ui/wording/takes.ts";
import "./MaybeBilledNote.css";

/** For a take that did not come back, and that nobody has settled since. */
export function MaybeBilledNote({ take }: { take: Take }) {
  const t = useWords();
  const money = takeMoney(take);
  if (money.code !== "may_be_billed") return null;
  const provider = providerName(take.provider ?? take.modelLabel);
  return (
    <p className="maybeBilledNote">
      {uncertainTakeText(take) ??
        t("episode:takes.uncertain", { provider, usd: formatUsd(money.usd) })}
    </p>
  );
}
