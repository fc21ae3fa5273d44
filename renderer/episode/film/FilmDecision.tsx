/*
 * Shows what has to be settled for one shot before its next take: a failure, a take that may have
 * been billed, a missing picture or voice, and the field and button for filming again.
 * FilmDecision picks these from the shot's facts and mounts NextTake only when a take is on offer.
 * NextTake keeps the note, prices the request and passes the words up through onFilm, so the
 * sending itself is left to the caller. The one edit made here is the switch of the shot to the
 * fallback model.
 */
import { useId, useState } from "react";
import { makerName } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { ReferenceRole } from "../../../shared/records.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { marked } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { requestUsd } from "../../takes/prices.ts";
import { referencePath } from "../../takes/requests/pieces.ts";
import { joinClasses } from "../../ui/classes.ts";
import { DOT_SEPARATOR } from "../../ui/dots.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { shotsToRedraw, takeOffered } from "../rules/filmHead.ts";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { useNote } from "../state/notes.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { CeilingNotice } from "../ui/CeilingNotice.tsx";
import { MaybeBilledNote } from "../ui/MaybeBilledNote.tsx";
import { NoteField } from "../ui/NoteField.tsx";
import { failureWords } from "./failureWords.ts";
import "./FilmDecision.css";

/** It takes pictures that others turn down. */
const FALLBACK_CLIP_MODEL = "openrouter:kwaivgi/kling-v3.0-std";

interface FilmDecisionProps extends StepProps {
  facts: FilmShotFacts;
  /** Something is being sent. */
  busy: boolean;
  money: EpisodeMoney;
  /** The creator wants no provider's own words. */
  hideAccount: boolean;
  onFilm(words: string): void;
  onBoard(): void;
}

/** The shot's next take: why the last one did not come, what the creator says to the next, and its press. */
export function FilmDecision(props: FilmDecisionProps) {
  const { data, facts, edits, hideAccount, onBoard } = props;
  const t = useWords();
  const { shot, n, picture, running, unvoiced, failure, lost } = facts;
  // Without a catalog the request could not be priced, so no take is offered until one is there.
  const item = data.writable && data.catalog ? takeOffered(facts) : undefined;
  // A still or a shot already being filmed is not held back. The same picture value later picks
  // the message: with a picture it must be the voice that is missing, without one the picture is
  // named even if the voice is missing too.
  const isHeldBack = !shot.still && !running && (unvoiced || !picture);

  // Changes the model on this shot alone and films nothing: the creator still has to press for the
  // take.
  const filmWithOther = () =>
    void edits.act({
      type: "editShowShot",
      productionId: data.production.id,
      shotId: shot.id,
      patch: { model: FALLBACK_CLIP_MODEL },
    });
  // The hooks for the note live in NextTake, so leaving here does not change the order of hooks
  // between renders.
  if (!failure && !lost && !isHeldBack && !item) return null;
  // The shot's own model comes before the one in the offered request. When it is the fallback
  // already, the switch is not shown again.
  const isFallback = (shot.model ?? facts.item?.request.modelKey) === FALLBACK_CLIP_MODEL;
  // What is not listed has no price, so nothing could be filmed with it.
  const fallback = data.catalog?.video.find(({ key }) => key === FALLBACK_CLIP_MODEL);
  return (
    <section
      tabIndex={-1}
      className="filmDecision"
      aria-label={t("episode:film.decision", { n })}
      {...marked("read")}
    >
      {failure && (
        <p className="filmDecision-caution">
          {failureWords(failure, data.catalog, hideAccount)}
          {failure.refused && data.writable && fallback && !isFallback && (
            <>
              {" "}
              <Press look="text" onClick={filmWithOther}>
                {t("episode:film.useOther", { model: makerName(fallback.label, fallback) })}
              </Press>
            </>
          )}
        </p>
      )}
      {lost && <MaybeBilledNote take={lost} />}
      {isHeldBack && (
        <div className="filmDecision-presses">
          <p className={joinClasses(picture && "filmDecision-caution")}>
            {picture ? t("episode:film.voiceFirst") : t("episode:film.noPicture")}
          </p>
          <Press small onClick={onBoard}>
            {t("episode:film.toBoard")}
          </Press>
        </div>
      )}
      {item && data.catalog && <NextTake {...props} item={item} catalog={data.catalog} />}
    </section>
  );
}

type Filmed = Pick<TakeRequest, "references">;

/** What the clip was filmed with that is another one now. */
function outOfDateKey(clip: Filmed, next: Filmed) {
  // A reference counts as another one when its path differs between the filmed clip and the next
  // request.
  const isOther = (role: ReferenceRole): boolean =>
    referencePath(clip, role) !== referencePath(next, role);
  // The order decides what is named: if both the picture and the read have changed, only the
  // picture is mentioned. When neither has, the general out-of-date words are used.
  if (isOther("first_frame")) return "episode:film.earlierPicture";
  return isOther("audio") ? "episode:film.earlierRead" : "episode:film.reelOutOfDate";
}

function NextTake({
  data,
  facts: { shot, n, chosen, newest },
  item,
  catalog,
  busy,
  money,
  onFilm,
  onBoard,
}: FilmDecisionProps & { item: WorkItem; catalog: Catalog }) {
  const t = useWords();
  const hintId = useId();
  // The note is filed under the shot's id, so each shot has its own words.
  const [words, setWords] = useNote({
    productionId: data.production.id,
    of: `clip:${shot.id}`,
    newest,
  });
  // Goes to true on the first focus and is not set back while this component stays mounted.
  const [isSaid, setSaid] = useState(false);
  const isFirst = chosen === undefined;
  // Here the picture itself is due to be redrawn, which matters more than a clip that lags behind
  // it. It takes the caution's place, brings up the press to the board and takes the emphasis off
  // filming.
  const isBehind = data.work !== undefined && shotsToRedraw(data.work).has(shot.id);
  // A first take has no chosen clip to compare with, so it gets no such caution.
  const earlier = chosen && item.outOfDate && outOfDateKey(chosen, item.request);
  const caution = isBehind ? "episode:film.pictureOutOfDate" : earlier;
  const isBlank = words.trim() === "";
  const usd = requestUsd(item.request, catalog);
  const isOver = money.over(usd);
  // Another voice for the clip may be on its way.
  const isOff = busy || isOver || item.running;
  const film = () => {
    // The note field's send calls this as well, without passing through the button's disabled
    // state, so the checks are repeated here. A null price also stops it, as there is no known
    // cost to agree to.
    if (!isOff && usd !== null) onFilm(words);
  };

  const label = isFirst ? (
    <>
      {t("episode:film.directionLabel")}
      <small>
        {DOT_SEPARATOR}
        {t("episode:film.optional")}
      </small>
    </>
  ) : (
    t("episode:film.changeLabel")
  );
  // With words in the note the button says the shot is retaken with them. Spaces alone count as
  // blank, and then the shot's number is named instead.
  const retake = isBlank ? t("episode:film.retakeShot", { n }) : t("episode:film.retakeWith");
  return (
    <>
      <NoteField
        label={label}
        placeholder={t(
          isFirst ? "episode:film.directionPlaceholder" : "episode:film.changePlaceholder",
        )}
        note={words}
        rows={1}
        aria-describedby={hintId}
        onFocus={() => setSaid(true)}
        onNote={setWords}
        onSend={() => !isBlank && film()}
      />
      {isOver ? (
        <CeilingNotice id={hintId} money={money} />
      ) : (
        // Once it is seen it stays: nothing moves from under a pointer that leaves the field.
        <p id={hintId} className={joinClasses("filmDecision-hint", !isSaid && "unseen")}>
          {t(isFirst ? "episode:film.directionHint" : "episode:film.changeHint")}
        </p>
      )}
      <div className="filmDecision-presses">
        <PricedButton
          go={isFirst && !isBehind}
          usd={usd}
          waiting={busy || item.running}
          disabled={isOver}
          aria-describedby={hintId}
          onPress={film}
        >
          {isFirst ? t("episode:film.filmShot", { n }) : retake}
        </PricedButton>
        {(isFirst || isBehind) && (
          <Press look="quiet" onClick={onBoard}>
            {t("episode:film.changePicture")}
          </Press>
        )}
        {caution && <p className="filmDecision-caution">{t(caution)}</p>}
      </div>
    </>
  );
}
