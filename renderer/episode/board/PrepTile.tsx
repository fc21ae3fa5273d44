import { useState } from "react";
import { marked } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { itemPrices, type WorkItem } from "../../takes/plan.ts";
import { slotView } from "../../takes/slots.ts";
import { keepFocus } from "../../ui/focus.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { chooseTake } from "../state/choices.ts";
import type { StepProps } from "../stepProps.ts";
import { CloserPicture } from "../ui/CloserPicture.tsx";
import { DevelopingPicture } from "../ui/DevelopingPicture.tsx";
import { FrameBox } from "../ui/FrameBox.tsx";
import { MaybeBilledNote } from "../ui/MaybeBilledNote.tsx";
import { PosterImage } from "../ui/PosterImage.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { TakeChooser } from "../ui/TakeChooser.tsx";
import { TakeSheet } from "../ui/TakeSheet.tsx";
import { TileBadge } from "../ui/TileBadge.tsx";
import { TileLabel } from "../ui/TileLabel.tsx";
import type { BoardActs } from "./boardView.ts";
import { FailedPictureNote } from "./FailedPictureNote.tsx";
import { prepLabel, prepSlotOf } from "./prepSlots.ts";
import { redrawAsk } from "./redrawAsk.ts";
import "./PrepTile.css";

/** The look, somebody's portrait or full body, or a place: its picture, and the press that draws it. */
export function PrepTile({
  data,
  edits,
  item,
  acts,
  waitsFor,
}: StepProps & {
  item: WorkItem;
  acts: BoardActs;
  /** Why it can't be drawn yet. */
  waitsFor: string | undefined;
}) {
  const t = useWords();
  const [isLooking, look] = useState(false);
  const { show, writable } = data;
  const { format } = show;
  const slot = prepSlotOf(item);
  const what = prepLabel(t, slot, data);
  const view = slotView(data, slot);
  const { takes, shown, running, lost, failed, held } = view;
  const { usd, changeUsd } = itemPrices(data, item, shown);
  const isEmpty = !shown && !item.running;

  const choice = {
    takes,
    held,
    writable,
    format,
    onChoose: (take: (typeof takes)[number]) => chooseTake(data, edits, slot, take),
  };

  return (
    <li ref={keepFocus} tabIndex={-1} className="prepTile" {...marked("picture", item.key)}>
      <FrameBox format={format} empty={isEmpty}>
        {shown && (
          <button
            type="button"
            className="prepTile-look"
            aria-label={t("episode:board.lookAt", { what })}
            onClick={() => look(true)}
          >
            <PosterImage path={shown} />
          </button>
        )}
        {!shown && item.running && <DevelopingPicture look={show.look} />}
        {isEmpty && (
          <TileLabel>
            <span>
              {t("episode:board.notDrawn")}
              {waitsFor && <small>{waitsFor}</small>}
            </span>
          </TileLabel>
        )}
        {running && (
          <TileBadge>
            <RunningTakeStatus take={running} />
          </TileBadge>
        )}
        {writable && !item.running && (
          <PricedButton
            small
            className={item.outOfDate ? "prepTile-draw" : "prepTile-draw prepTile-shy"}
            usd={usd}
            label={t(item.done ? "episode:board.redrawOf" : "episode:board.drawOf", { what })}
            title={waitsFor}
            waiting={acts.busy}
            disabled={waitsFor !== undefined}
            onPress={() => acts.draw(item, item.done)}
          >
            {t(item.done ? "episode:board.redraw" : "episode:board.draw")}
          </PricedButton>
        )}
      </FrameBox>
      <p className="prepTile-name">{what}</p>
      {item.outOfDate && <p className="prepTile-caution">{t("episode:board.outOfDate")}</p>}
      {lost && !item.running && <MaybeBilledNote take={lost} />}
      {failed && !item.running && <FailedPictureNote take={failed} />}
      <TakeChooser {...choice} label={t("episode:takes.of", { what })} />
      {isLooking && shown && (
        <TakeSheet
          {...choice}
          what={what}
          media={<CloserPicture path={shown} label={what} format={format} />}
          onClose={() => look(false)}
          change={
            writable
              ? redrawAsk(t, acts, {
                  productionId: data.production.id,
                  item,
                  slot: view,
                  usd: changeUsd,
                  isOff: waitsFor !== undefined,
                })
              : undefined
          }
        />
      )}
    </li>
  );
}
