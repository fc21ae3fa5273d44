/*
 * Lays out the head of the film step from a ready-made plan: the status, one piece of advice, the
 * model menu and the buttons for many shots. The plan in head already holds the batches, their
 * prices and whether they pass the ceiling, so nothing is computed or sent here; each press calls
 * back to the owner. next.do picks at most one of the rest, board and cut buttons, while filming
 * out-of-date clips again has a button of its own beside it.
 */
import { type ReactNode, useId } from "react";
import { modelWords } from "../../../shared/catalog/names.ts";
import type { HeldTake } from "../../app/connection.ts";
import { openSettings } from "../../app/sheets.ts";
import { useWords } from "../../app/words.ts";
import { formatUsdUp } from "../../ui/money.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";
import type { FilmHead as Head } from "../rules/filmHead.ts";
import { heldWords } from "../state/sender.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { CeilingNotice } from "../ui/CeilingNotice.tsx";
import { StepHead } from "../ui/StepHead.tsx";
import { FilmModelMenu } from "./FilmModelMenu.tsx";
import "./FilmHead.css";

interface FilmHeadProps extends StepProps {
  head: Head;
  money: EpisodeMoney;
  /** In place of the step's sentence. */
  status: ReactNode;
  /** What clips are filmed with is worth a word. */
  namesModel: boolean;
  busy: boolean;
  /** The next press of the screen stands beside the shot in hand. */
  isSecond: boolean;
  /**
   * A result means the model can't be used for now and tells why; undefined means nothing holds
   * it.
   */
  heldReason(modelKey: string): HeldTake | undefined;
  onRest(): void;
  onOutOfDate(): void;
  onBoard(): void;
  onCut(): void;
}

/** Above the film: what is being filmed, and the presses that go on with many shots at once. */
export function FilmHead({
  data,
  edits,
  head: { next, batch, retakesUsd, outOfDate, hasClips, advice },
  money,
  status,
  namesModel,
  busy,
  isSecond,
  heldReason,
  onRest,
  onOutOfDate,
  onBoard,
  onCut,
}: FilmHeadProps) {
  const t = useWords();
  const ceilingId = useId();
  const count = batch.items.length;
  // An amount of zero is dropped along with a missing one, so no line about retakes costing
  // nothing appears.
  const retakes = retakesUsd ? formatUsdUp(retakesUsd) : undefined;

  function adviceWords(): ReactNode {
    // The note below is left out when there is neither advice nor a retake amount.
    if (!advice) return null;
    switch (advice.say) {
      case "held":
        return (
          <span className="filmHead-caution">
            {heldWords(advice.held)}{" "}
            <Press look="text" onClick={() => openSettings(advice.held.provider)}>
              {t("episode:film.openSettings")}
            </Press>
          </span>
        );
      case "gone": {
        const model = modelWords(advice.modelKey, data.catalog);
        // Without a shot number the words speak of the model in general. With one, they name the
        // shot and quote the label of the press that puts it back on the episode's model.
        return advice.n === undefined
          ? t("episode:film.gone", { model })
          : t("episode:film.goneHere", {
              model,
              n: advice.n,
              press: t("episode:film.backToEpisodeModel"),
            });
      }
      case "overCeiling":
        // The id is what the disabled buttons point to with aria-describedby, so the reason is
        // read out with them. If neither batch here is over, the notice is told that the ceiling
        // was met by something else.
        return (
          <CeilingNotice
            id={ceilingId}
            isOfAnother={!batch.isOver && !outOfDate.isOver}
            money={money}
          />
        );
      case "redrawFirst":
        return (
          <span className="filmHead-caution">
            {t("episode:film.redrawFirst", { count: advice.count })}{" "}
            {next.do !== "board" && (
              <Press look="text" onClick={onBoard}>
                {t("episode:film.toBoard")}
              </Press>
            )}
          </span>
        );
      case "firstNote":
        return t("episode:film.firstNote", { n: advice.n });
      case "boardFirst":
        return t("episode:film.boardFirst");
      default:
        // The remaining kinds of advice double as the last part of their word key, so a new kind
        // needs an entry of that name and a count.
        return t(`episode:film.${advice.say}`, { count: advice.count });
    }
  }
  // Worked out once because it both decides whether the note is shown and fills it.
  const advised = adviceWords();
  // The rest button gives up its emphasis when the screen's main press is beside the shot, or when
  // pictures should be redrawn first. Each priced button is disabled by its own batch's ceiling,
  // so one can be closed while the other stays open.
  return (
    <StepHead
      sentence={t("episode:film.sentence")}
      status={status}
      note={
        data.writable &&
        (retakes || advised) && (
          <>
            {retakes && (
              <p>
                <WithAmount text={t("episode:film.retakes", { usd: retakes })} amount={retakes} />
              </p>
            )}
            {advised}
          </>
        )
      }
    >
      {namesModel && <FilmModelMenu data={data} edits={edits} heldReason={heldReason} />}
      {data.writable && outOfDate.items.length > 0 && (
        <PricedButton
          usd={outOfDate.usd}
          waiting={busy}
          disabled={outOfDate.isOver}
          aria-describedby={outOfDate.isOver ? ceilingId : undefined}
          onPress={onOutOfDate}
        >
          {t("episode:film.againOutOfDate", { count: outOfDate.items.length })}
        </PricedButton>
      )}
      {next.do === "rest" && data.writable && (
        <PricedButton
          go={!isSecond && advice?.say !== "redrawFirst"}
          usd={batch.usd}
          waiting={busy}
          disabled={batch.isOver}
          aria-describedby={batch.isOver ? ceilingId : undefined}
          onPress={onRest}
        >
          {t(hasClips ? "episode:film.restAtOnce" : "episode:film.allAtOnce", { count })}
        </PricedButton>
      )}
      {next.do === "board" && (
        <PricedButton go free onPress={onBoard}>
          {t("episode:film.toBoard")}
        </PricedButton>
      )}
      {next.do === "cut" && (
        <PricedButton go free onPress={onCut}>
          {t("episode:film.toCut")}
        </PricedButton>
      )}
    </StepHead>
  );
}
