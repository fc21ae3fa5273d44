/*
 * Draws a warning for a take whose takeMoney code is "may_be_billed", and nothing for other takes,
 * so a caller can render it without checking the money first.
 */
import { providerName } from "../../../shared/catalog/providers.ts";
import type { Take } from "../../../shared/records.ts";
import { takeMoney } from "../../../shared/takes/money.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { formatUsd } from "../../ui/money.ts";
import { providerAnswer, uncertainTakeText } from "../../ui/wording/takes.ts";
import "./MaybeBilledNote.css";

/** For a take that did not come back, and that nobody has settled since. */
export function MaybeBilledNote({ take }: { take: Take }) {
  const t = useWords();
  const { info } = useStore();
  const money = takeMoney(take);
  if (money.code !== "may_be_billed") return null;
  const provider = providerName(take.provider ?? take.modelLabel);
  const lost = take.kind === "music" ? "episode:cut.musicUncertain" : "episode:takes.uncertain";
  // Words made for this very take come first; the general sentence, with provider and sum, is the
  // fallback.
  const told = uncertainTakeText(take) ?? t(lost, { provider, usd: formatUsd(money.usd) });
  // Under hideAccount the provider's answer is left out, while the sentence above it stays.
  const answer = info.hideAccount ? undefined : providerAnswer(take);
  return (
    <p className="maybeBilledNote">
      {told}
      {answer && <span>{answer}</span>}
    </p>
  );
}
