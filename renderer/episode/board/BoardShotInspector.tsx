import { type KeyboardEvent, useState } from "react";
import { isUpright } from "../../../shared/show/formats.ts";
import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { itemPrices, type WorkItem } from "../../takes/plan.ts";
import type { FinishedTake } from "../../takes/slots.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { keepFocus } from "../../ui/focus.ts";
import { keyOf } from "../../ui/keys.ts";
import { Press } from "../../ui/Press.tsx";
import { formatSeconds } from "../rules/seconds.ts";
import { chooseTake } from "../state/choices.ts";
import { bringOwnPicture } from "../state/ownPicture.ts";
import type { StepProps } from "../stepProps.ts";
import { CloserPicture } from "../ui/CloserPicture.tsx";
import { DevelopingPicture } from "../ui/DevelopingPicture.tsx";
import { FrameBox } from "../ui/FrameBox.tsx";
import { PosterImage } from "../ui/PosterImage.tsx";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { Slate } from "../ui/Slate.tsx";
import { TakeChooser } from "../ui/TakeChooser.tsx";
import { TakeSheet } from "../ui/TakeSheet.tsx";
import { TileBadge } from "../ui/TileBadge.tsx";
import { TileLabel } from "../ui/TileLabel.tsx";
import type { BoardActs, BoardCardView } from "./boardView.ts";
import { useHushAtEnd } from "./hearing.ts";
import { InspectorBlock } from "./InspectorBlock.tsx";
import { PictureDecision } from "./PictureDecision.tsx";
import { redrawAsk } from "./redrawAsk.ts";
import { ShotLine } from "./ShotLine.tsx";
import "./BoardShotInspector.css";

/** The shot in hand: its picture large, with its takes, its line, and the press that draws it again. */
export function BoardShotInspector({
  data,
  card,
  readItem,
  edits,
  acts,
  waits,
  looking,
  onLook,
  onBack,
}: StepProps & {
  card: BoardCardView;
  /** None where its line can't be read, or there is none. */
  readItem: WorkItem | undefined;
  acts: BoardActs;
  /** Why its picture can't be drawn yet. */
  waits: string | undefined;
  /** Its picture is open large. */
  looking: boolean;
  onLook(open: boolean): void;
  onBack(): void;
}) {
  const t = useWords();
  const toast = useToast();
  useHushAtEnd();
  const { show, state, production, writable } = data;
  const { format } = show;
  const { shot, n, item, picture } = card;
  const { takes, shown, running, held } = picture;
  const what = t("episode:board.shot", { n });

  const [previewed, preview] = useState<FinishedTake>();
  const other = previewed && !held(previewed) ? previewed : undefined;
  const visible = other?.output.path ?? shown;
  const isEmpty = !visible && !item.running;

  const [isBringing, setBringing] = useState(false);
  async function bring(): Promise<void> {
    setBringing(true);
    const ask = { productionId: production.id, shotId: shot.id, use: "picture" } as const;
    await bringOwnPicture(ask, toast, state);
    setBringing(false);
  }

  const { usd, changeUsd } = itemPrices(data, item, shown);
  const ask = writable
    ? redrawAsk(t, acts, {
        productionId: data.production.id,
        item,
        slot: picture,
        usd: changeUsd,
        isOff: waits !== undefined,
        onCeiling: () => onLook(false),
      })
    : undefined;
  const slot = { kind: "picture", productionId: production.id, shotId: shot.id } as const;
  const choice = {
    takes,
    held,
    writable,
    format,
    onChoose: (take: FinishedTake) => chooseTake(data, edits, slot, take),
  };

  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    const { target, currentTarget } = event;
    // A sheet or a menu that it opened lies elsewhere in the page, and closes by itself.
    const isHere = target instanceof HTMLElement && currentTarget.contains(target);
    if (keyOf(event) !== "Escape" || event.defaultPrevented || !isHere) return;
    if (target.matches("input, textarea")) return;
    event.preventDefault();
    onBack();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of the presses in it.
    <div className="boardShotInspector" onKeyDown={onKeyDown}>
      <header>
        <h2>{what}</h2>
        <Press look="quiet" aria-label={t("episode:board.backToVoices")} onClick={onBack}>
          {t("episode:board.voicesTitle")}
        </Press>
        <p>
          {joinWithDots([
            t("episode:units.sec", { n: formatSeconds(shot.durationSec) }),
            shot.camera,
          ])}
        </p>
      </header>
      <div className="boardShotInspector-details" ref={keepFocus} tabIndex={-1}>
        <FrameBox
          format={format}
          empty={isEmpty}
          className={isUpright(format) ? "boardShotInspector-tall" : undefined}
        >
          {visible && (
            <button
              type="button"
              className="boardShotInspector-look"
              aria-label={t("episode:board.lookAt", { what })}
              onClick={() => onLook(true)}
            >
              <PosterImage path={visible} />
            </button>
          )}
          {!visible && item.running && <DevelopingPicture look={show.look} />}
          {isEmpty && <TileLabel>{t("episode:board.notDrawn")}</TileLabel>}
          <Slate n={n} />
          {running ? (
            <TileBadge>
              <RunningTakeStatus take={running} />
            </TileBadge>
          ) : other ? (
            <TileBadge>
              {t("episode:takes.name", { n: takes.length - takes.indexOf(other) })}
            </TileBadge>
          ) : (
            shown &&
            item.outOfDate && <TileBadge tone="caution">{t("episode:board.outOfDate")}</TileBadge>
          )}
        </FrameBox>
        <TakeChooser {...choice} label={t("episode:takes.of", { what })} onPreview={preview} />
        {shown && item.outOfDate && (
          <p className="boardShotInspector-behind">{t("episode:board.outOfDateWhy")}</p>
        )}
        {writable && (
          <Press
            small
            look="quiet"
            waiting={isBringing}
            title={t("episode:board.ownPictureHint")}
            onClick={bring}
          >
            {t("episode:board.ownPicture")}
          </Press>
        )}
        <InspectorBlock kicker={t("episode:board.see")}>
          <p className="boardShotInspector-description">{shot.description}</p>
        </InspectorBlock>
        <ShotLine data={data} card={card} readItem={readItem} edits={edits} acts={acts} />
      </div>
      <PictureDecision
        card={card}
        acts={acts}
        writable={writable}
        waits={waits}
        usd={usd}
        ask={ask}
        looking={looking}
        productionId={data.production.id}
      />
      {looking && shown && (
        <TakeSheet
          {...choice}
          what={what}
          shot={n}
          description={shot.description}
          media={<CloserPicture path={shown} label={what} format={format} />}
          change={ask}
          onClose={() => onLook(false)}
        />
      )}
    </div>
  );
}
