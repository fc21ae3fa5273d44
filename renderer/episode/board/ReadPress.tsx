import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { whyOver } from "../ui/whyOver.ts";
import type { BoardActs } from "./boardView.ts";

/** Has a line read, once more where it was read before. */
export function ReadPress({
  item,
  acts,
  label,
  onSent,
  children,
}: {
  item: WorkItem;
  acts: BoardActs;
  /** Its name, where the words on it say less. */
  label?: string;
  onSent?(sent: Promise<boolean>): void;
  children: string;
}) {
  const t = useWords();
  const usd = acts.usdOf([item]);
  return (
    <PricedButton
      small
      usd={usd}
      label={label}
      waiting={acts.busy}
      disabled={acts.money.over(usd)}
      title={whyOver(t, acts.money, usd)}
      onPress={() => {
        const sent = acts.read([item], item.done);
        onSent?.(sent);
      }}
    >
      {children}
    </PricedButton>
  );
}
