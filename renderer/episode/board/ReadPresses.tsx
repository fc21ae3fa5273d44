import type { Shot } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { isToDo, itemShotId } from "../rules/steps.ts";
import { whyOver } from "../ui/whyOver.ts";
import type { BoardActs } from "./boardView.ts";
import "./ReadPresses.css";

/** What is left to read, where the go press is for something else, and what was changed since it was read. */
export function ReadPresses({
  reads,
  shots,
  isNext,
  acts,
}: {
  reads: readonly WorkItem[];
  shots: readonly Shot[];
  /** The go press reads the lines that are left. */
  isNext: boolean;
  acts: BoardActs;
}) {
  const t = useWords();
  // Their clip has the voice in it: another read would not be heard.
  const inSync = new Set(shots.flatMap(({ id, lips }) => (lips ? id : [])));
  const changed = reads.filter(
    (item) => item.outOfDate && !item.running && !inSync.has(itemShotId(item) ?? ""),
  );
  const left = isNext ? [] : reads.filter(isToDo);
  const press = (items: readonly WorkItem[], words: string, replace: boolean) => {
    const usd = acts.usdOf(items);
    return (
      <PricedButton
        usd={usd}
        waiting={acts.busy}
        disabled={acts.money.over(usd)}
        title={whyOver(t, acts.money, usd)}
        onPress={() => acts.read(items, replace)}
      >
        {words}
      </PricedButton>
    );
  };
  if (changed.length + left.length === 0) return null;
  return (
    <div className="readPresses">
      {changed.length > 0 &&
        press(changed, t("episode:board.revoiceChanged", { count: changed.length }), true)}
      {left.length > 0 && press(left, t("episode:board.voiceLines", { count: left.length }), false)}
    </div>
  );
}
