/*
 * Works out what a shot's request, chosen clip and read mean for the creator: the seconds billed,
 * cautions about old words or an old voice, a read that outlasts the shot, a model of its own, and
 * a paid change of voice. RouteFacts derives the conditions first and then shows those that hold,
 * so several can stand at once. Changes to the shot go through the episode's edits, while a new
 * voice is built and priced here but handed to the parent for sending. revoiceOf decides whether
 * there is one to order, and Revoice draws nothing without its request.
 */
import { modelWords } from "../../../shared/catalog/names.ts";
import { elevenSuccessor } from "../../../shared/catalog/voices.ts";
import type { ShotFields } from "../../../shared/intents.ts";
import type { Shot } from "../../../shared/records.ts";
import { saidInSync } from "../../../shared/shots/freshness.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { landedTake } from "../../../shared/takes/landed.ts";
import type { Patch } from "../../../shared/values.ts";
import { openSettings } from "../../app/sheets.ts";
import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { readOutOfDate } from "../../takes/plan.ts";
import { requestUsd } from "../../takes/prices.ts";
import { speakerAmong } from "../../takes/requests/pieces.ts";
import { revoiceRequest } from "../../takes/requests/sound.ts";
import { NoWrap } from "../../ui/NoWrap.tsx";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { formerIn } from "../rules/heardOtherwise.ts";
import {
  type BilledSeconds,
  billedSeconds,
  formatSeconds,
  upToHalfSecond,
} from "../rules/seconds.ts";
import { speakerName } from "../rules/speakers.ts";
import { splitLineAtMiddle } from "../rules/splitLine.ts";
import { itemShotId } from "../rules/steps.ts";
import type { EpisodeData } from "../state/data.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { splitShotLine } from "./splitShotLine.ts";
import "./RouteFacts.css";

export interface RouteFactProps extends StepProps {
  facts: FilmShotFacts;
  /** Something is being sent. */
  busy: boolean;
  /**
   * Its over check bars the press for a new voice when the price is too much.
   */
  money: EpisodeMoney;
  /** ElevenLabs is connected, which says a clip's line in its character's own voice. */
  revoices: boolean;
  /**
   * Gets the request whose price the button showed, so the parent should send it unchanged.
   */
  onRevoice(request: TakeRequest): void;
}

/** What follows from the way a shot is filmed, and what can be done about it. */
export function RouteFacts(props: RouteFactProps) {
  const { data, facts, edits, revoices } = props;
  const t = useWords();
  const toast = useToast();
  const { shot, item, chosen, running, unvoiced } = facts;
  const { catalog, writable } = data;
  const productionId = data.production.id;
  // Gives the read's length, the shot's length and the seconds filmed together, so that the
  // sentences below agree with one another.
  const billed = billedSeconds(item, shot, data.state.generations, data.lengths);
  // The press for the episode's model passes model as undefined, which takes the shot's own model
  // away.
  const edit = (patch: Patch<ShotFields>) =>
    void edits.act({ type: "editShowShot", productionId, shotId: shot.id, patch });
  const line = shot.line?.text ?? "";
  // The press does not wait for the result, so a failure is caught here and told in a toast.
  const split = () =>
    splitShotLine(edits, productionId, shot.id, line).catch((error) =>
      toast(bridgeErrorText(error), "error"),
    );

  const isInSync = filmedInSync(shot);
  // An audio reference means that a recorded read is sent along and the model does not make up the
  // voice.
  const readDrives = item?.request.references.some(({ role }) => role === "audio");
  // True for a shot in sync whose request carries no read and is not marked as unvoiced. The item
  // is part of the test so that its request can be used in the sentence below.
  const speaksItself = isInSync && item && !readDrives && !unvoiced;
  const { readSec, shotSec } = billed;
  // An earlier read tells nothing of the words that stand there now.
  const isLong = billed.longer && !readOutOfDate(data.state, shot);
  // Holds one answer at a time, so at most one of the three cautions shows. Those about words and
  // voice wait while a take is running, since they speak of the clip that is there now; the one
  // about the read is left out for a shot in sync.
  const former = formerIn(data, shot);
  return (
    <div className="routeFacts">
      {!shot.still && item && !unvoiced && <BilledWords billed={billed} />}
      {!isInSync && former === "read" && (
        <p className="routeFacts-caution">{t("episode:board.earlierRead")}</p>
      )}
      {!running && former === "words" && (
        <p className="routeFacts-caution">{t("episode:film.saysOtherwise")}</p>
      )}
      {!running && former === "voice" && (
        <p className="routeFacts-caution">
          {t(revoices ? "episode:film.otherVoice" : "episode:film.otherVoiceFilmed")}
        </p>
      )}
      {speaksItself && !revoices && (
        <p>
          {t("episode:film.ownVoice", {
            model: modelWords(item.request.modelKey, catalog),
            name: speakerName(t, shot, data.characters),
          })}{" "}
          <Press look="text" onClick={() => openSettings("elevenlabs")}>
            {t("episode:film.openSettings")}
          </Press>
        </p>
      )}
      {isLong && readSec !== undefined && (
        <>
          <p className="routeFacts-caution">
            {t("episode:film.longer", {
              read: formatSeconds(readSec),
              shot: formatSeconds(shotSec),
            })}
          </p>
          {writable && (
            <p>
              <Press look="text" onClick={() => edit({ durationSec: upToHalfSecond(readSec) })}>
                {t("episode:film.hold")}
              </Press>
              {splitLineAtMiddle(line) && (
                <NoWrap>
                  <Press look="text" onClick={split}>
                    {t("episode:film.split")}
                  </Press>
                </NoWrap>
              )}
            </p>
          )}
        </>
      )}
      {shot.model && (
        <p>
          {t("episode:film.modelHere", { model: modelWords(shot.model, catalog) })}
          {writable && (
            <NoWrap>
              <Press look="text" onClick={() => edit({ model: undefined })}>
                {t("episode:film.backToEpisodeModel")}
              </Press>
            </NoWrap>
          )}
        </p>
      )}
      {isInSync && chosen && chosen.links?.role !== "lips" && !running && (
        <p className="routeFacts-caution">{t("episode:film.filmedSilent")}</p>
      )}
      {/* Another voice would say the old words, too. */}
      {writable && revoices && former !== "words" && <Revoice {...props} />}
    </div>
  );
}

function BilledWords({ billed: { readSec, filmedSec } }: { billed: BilledSeconds }) {
  const t = useWords();
  // These are the seconds filmed, which can differ from the read's; where there is no read, they
  // are told alone.
  const filmed = formatSeconds(filmedSec);
  return (
    <p>
      {readSec === undefined
        ? t("episode:film.billed", { filmed })
        : t("episode:film.billedRead", { read: formatSeconds(readSec), filmed })}
    </p>
  );
}

/** The mark for it stays on a shot that is held since, or whose line has left the screen. */
const filmedInSync = (shot: Shot): boolean => !shot.still && saidInSync(shot);

/* Another voice for the clip */

/** None where the chosen clip has no words of its own, or has the voice that its speaker has now. */
function revoiceOf(data: EpisodeData, { shot, chosen }: FilmShotFacts): TakeRequest | undefined {
  const { ctx, production, state } = data;
  // Undefined both when no speaker is found and when the speaker has no voice; either way there is
  // nothing to order.
  const voice = speakerAmong(shot, data.characters)?.voice;
  // The clip must have been made with sound, and the shot must still be filmed to its line; a held
  // shot drops out here even if its mark for sync remains.
  if (!ctx || !voice || !filmedInSync(shot) || !chosen?.params.audio) return undefined;
  const read = landedTake(state.generations, shot.read);
  // The shot's read counts as done when it was made by revoicing this very clip, which shows in
  // its first reference. If it was made from clip A and clip B is chosen since, the paths differ
  // and a new one is offered.
  const isDone = read?.links?.role === "revoice" && read.references[0]?.path === chosen.output.path;
  // A finished one is offered again only if the speaker's voice has changed since.
  if (isDone && formerIn(data, shot) !== "voice") return undefined;
  try {
    // Building the request can throw. That is treated as having nothing to offer, so the panel
    // still renders, just without the button.
    return revoiceRequest(ctx, production, shot.id, chosen);
  } catch {
    return undefined;
  }
}

function Revoice({ data, facts, busy, money, onRevoice }: RouteFactProps) {
  const t = useWords();
  // Worked out anew on each render, so the offer follows the chosen clip and the speaker's present
  // voice.
  const request = revoiceOf(data, facts);
  if (!request || !data.catalog) return null;
  // Null when no price is known. The button is still drawn, with a caution under it.
  const usd = requestUsd(request, data.catalog);
  // A request exists only for a speaker with a voice, so the fallbacks here serve the types.
  const { name = "", voice } = speakerAmong(facts.shot, data.characters) ?? {};
  // Where the voice has a successor, both the button and the sentence name it; otherwise the
  // button names the character and the sentence the voice.
  const successor = elevenSuccessor(voice?.name ?? "")?.name;
  // One that is being made, or about to be chosen, is not paid for again.
  const read = data.work?.reads.find((item) => itemShotId(item) === facts.shot.id);
  // Either the clip or the read being made is enough to hold the press back, as is anything else
  // being sent. With the clip still running, for example, the new voice would be paid for on a
  // clip about to be replaced.
  const isUnderWay = [facts.item, read].some((item) => item?.running);
  return (
    <div className="routeFacts-revoice">
      <PricedButton
        small
        usd={usd}
        waiting={busy || isUnderWay}
        disabled={money.over(usd)}
        onPress={() => onRevoice(request)}
      >
        {successor
          ? t("episode:film.revoiceAs", { successor })
          : t("episode:film.revoice", { name })}
      </PricedButton>
      <p>
        {successor
          ? t("episode:film.successor", { successor, voice: voice?.name ?? "" })
          : // Nobody knows before the press which voices the account has.
            t("episode:film.ownAccountVoice", { voice: voice?.name ?? "" })}
      </p>
      {usd === null && <p className="routeFacts-caution">{t("episode:film.revoiceNoPrice")}</p>}
    </div>
  );
}
