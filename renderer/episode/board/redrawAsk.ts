import type { Translate } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import type { SlotView } from "../../takes/slots.ts";
import type { ChangeNote } from "../ui/ChangeNoteBox.tsx";
import type { BoardActs } from "./boardView.ts";

/** Has a picture that is shown drawn again with one thing changed. */
export function redrawAsk(
  t: Translate,
  { money, busy, change }: BoardActs,
  {
    productionId,
    item,
    slot: { shown, running, newest },
    usd,
    isOff,
    onCeiling,
  }: {
    productionId: string;
    item: WorkItem;
    slot: SlotView;
    usd: number | null;
    /** Its turn has not come. */
    isOff: boolean;
    /** Before the ceiling's field opens. None for the show's designs: no episode's ceiling holds them. */
    onCeiling?: () => void;
  },
): ChangeNote | undefined {
  if (!shown) return undefined;
  const isOver = onCeiling !== undefined && money.over(usd);
  function changeCeiling(): void {
    onCeiling?.();
    money.change();
  }
  return {
    label: t("episode:board.changeLabel"),
    placeholder: t("episode:board.changePlaceholder"),
    place: { productionId, of: item.key, newest },
    press: t("episode:board.redrawWith"),
    hint: t("episode:board.changeHint"),
    disabled: busy || isOff || isOver,
    usd,
    running,
    onSend: (note) => change(item, note, shown),
    overCeiling: isOver ? { ...money, change: changeCeiling } : undefined,
  };
}
