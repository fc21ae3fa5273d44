/*
 * Runs the step in which clips are made from pictures. Facts for each shot are derived from the
 * episode's data, and from them come the head with its next press and batches, the shot to show
 * first, and what the reel marks. The shot in hand then fills the stage and the inspector. What is
 * sent goes through one sender, whose busy state turns the presses off together. Clips that have
 * landed count as fresh until they are watched or chosen.
 */
import { useEffect, useMemo, useState } from "react";
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { Shot } from "../../../shared/records.ts";
import { heldTakeReason, providerConnected } from "../../app/connection.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import type { WorkPlan } from "../../takes/plan.ts";
import { requestUsd } from "../../takes/prices.ts";
import type { FinishedTake } from "../../takes/slots.ts";
import { filmHead, takeOffered } from "../rules/filmHead.ts";
import {
  type FilmShotFacts,
  filmFacts,
  filmShotToShow,
  needsAttention,
  nextInCycle,
} from "../rules/filmState.ts";
import { itemShotId } from "../rules/steps.ts";
import { chooseTake } from "../state/choices.ts";
import { landedClipIds, useFreshClips } from "../state/freshClips.ts";
import { episodeMediaPaths, useAreMeasured } from "../state/lengths.ts";
import { useShotSelection } from "../state/selection.ts";
import type { EpisodeMoney, StepProps } from "../stepProps.ts";
import { showRead } from "../ui/showRead.ts";
import { UnpricedHead } from "../ui/UnpricedHead.tsx";
import { Workspace } from "../ui/Workspace.tsx";
import { useFilmSender } from "./batch.ts";
import { FilmDecision } from "./FilmDecision.tsx";
import { FilmEmpty } from "./FilmEmpty.tsx";
import { FilmHead } from "./FilmHead.tsx";
import { FilmReel } from "./FilmReel.tsx";
import { FilmShotInspector } from "./FilmShotInspector.tsx";
import { FilmStageForShot, type PlayRequest } from "./FilmStageForShot.tsx";
import { FilmStatus } from "./FilmStatus.tsx";
import "./FilmStage.css";

export interface FilmStageProps extends StepProps {
  money: EpisodeMoney;
  onBoard(): void;
  onCut(): void;
}

/** The step in which every shot becomes a clip. */
export function FilmStage(props: FilmStageProps) {
  const t = useWords();
  const { work, catalog } = props.data;
  // The split into two components lets FilmStep call its hooks without conditions and rely on a
  // plan and a catalog being there.
  if (work && catalog) return <FilmStep {...props} work={work} catalog={catalog} />;
  return <UnpricedHead sentence={t("episode:film.sentence")} catalog={catalog} />;
}

function FilmStep({
  data,
  edits,
  money,
  onBoard,
  onCut,
  work,
  catalog,
}: FilmStageProps & { work: WorkPlan; catalog: Catalog }) {
  const t = useWords();
  const { providers, info } = useStore();
  const { key, state, show, production, writable } = data;
  const { shotId, select } = useShotSelection();

  // The head's batches, the single take and the re-voicing share this sender, so one under way
  // holds back the others.
  const sender = useFilmSender(data, catalog);
  // A clip is as long as its read: until that is measured, its press may pay for one that ends before its line.
  const isMeasured = useAreMeasured(state.root, episodeMediaPaths(state.generations, production));
  const busy = sender.busy || !isMeasured;

  const facts = useMemo(() => filmFacts(data), [data]);
  const clipIds = useMemo(
    () => landedClipIds(state.generations, production.id),
    [state, production.id],
  );
  const { fresh, watched } = useFreshClips(key, clipIds);
  // Only the chosen take counts. A new clip that lies beside an older chosen one does not make its
  // shot fresh.
  const isFresh = ({ chosen }: FilmShotFacts) => chosen !== undefined && fresh.has(chosen.id);
  const heldReason = (modelKey: string) => heldTakeReason(modelKey, providers, info.previews);
  const takes = state.generations;
  // Takes the same reason for held models as the head's own display gets, so that the two agree.
  const head = filmHead(facts, { work, catalog, takes, over: money.over, heldReason });

  /* The shot in hand */

  const isPictured = facts.some(({ picture }) => picture);
  // Turns true once, when the first picture is there. Until then the suggested shot is shown
  // without being selected. Afterwards the selection alone decides, so a new suggestion, say after
  // a clip has landed, does not pull the creator to another shot.
  const [isArrived, setArrived] = useState(false);
  const suggested =
    head.next.do === "first"
      ? itemShotId(head.next.item)
      : filmShotToShow(facts.map(({ shot, state: is }) => ({ id: shot.id, state: is })));
  // A shot that was selected before is kept; the suggestion only fills an empty selection.
  useEffect(() => {
    if (isArrived || !isPictured) return;
    setArrived(true);
    if (!shotId) select(suggested);
  }, [isArrived, isPictured, shotId, select, suggested]);
  // Uses the suggestion already in the first render, before the effect has run, so that the
  // request to choose a shot does not flash up.
  const shownId = shotId ?? (isArrived ? undefined : suggested);
  // Undefined if nothing is selected or if the selected shot is no longer in the episode. The
  // stage and the inspector are keyed by its id, so their own state starts anew with each shot.
  const shown = facts.find(({ shot }) => shot.id === shownId);

  function choose(shot: Shot, take: FinishedTake): void {
    // Whoever chooses a clip has dealt with it, so it is no longer announced as new.
    watched(take.id);
    const slot = { kind: "clip", productionId: production.id, shotId: shot.id } as const;
    chooseTake(data, edits, slot, take);
  }

  function goToRead(): void {
    onBoard();
    showRead();
  }
  // For the head, whose advice is about the episode and not one shot: the selection is cleared
  // first. The press beside a single shot uses goToRead and keeps it.
  function goToReads(): void {
    select(undefined);
    goToRead();
  }

  /* What is new */

  const [autoplay, setAutoplay] = useState<PlayRequest & { shotId: string }>();
  // Whoever goes on to another shot wants no clip to start later.
  useEffect(
    () => () => setAutoplay((last) => (last?.shotId === shownId ? undefined : last)),
    [shownId],
  );
  // Selects the shot and asks for its clip in one go. The cleanup above then runs with the id of
  // the shot that was left, so the request for the new one survives it.
  function watchNext(): void {
    // The shot in hand comes first if its own clip is new, otherwise the search goes on from
    // there.
    const next = shown && isFresh(shown) ? shown : nextInCycle(facts, shown, isFresh);
    if (!next?.chosen) return;
    select(next.shot.id);
    // The time sets a second press for the same clip apart from the first.
    setAutoplay({ shotId: next.shot.id, take: next.chosen.id, at: Date.now() });
  }
  const toDirect = nextInCycle(facts, shown, (one) => needsAttention(one.state));

  const priceOf = (shot: Shot) => {
    // Compares the objects themselves, so the shot must come from these facts; a copy of it would
    // find no price. A shot with nothing to film has none either.
    const item = facts.find((one) => one.shot === shot)?.item;
    return item ? requestUsd(item.request, catalog) : null;
  };
  const filming = facts.filter(({ running }) => running);
  // Holds ids of shots, for the reel and the count in the status, whereas fresh holds ids of
  // takes, for the stage.
  const freshShots = new Set(facts.filter(isFresh).map(({ shot }) => shot.id));
  const shared = { data, edits, busy, money };
  return (
    <>
      <FilmHead
        data={data}
        edits={edits}
        head={head}
        money={money}
        busy={busy}
        heldReason={heldReason}
        onBoard={head.advice?.say === "unvoiced" ? goToReads : onBoard}
        onCut={onCut}
        // In a folder that is only read nothing more is filmed.
        namesModel={writable ? isPictured : facts.some(({ chosen }) => chosen)}
        status={
          filming.length + freshShots.size > 0 ? (
            <FilmStatus
              filming={filming}
              fresh={freshShots.size}
              onShot={select}
              onWatch={watchNext}
            />
          ) : undefined
        }
        isSecond={writable && shown !== undefined && !shown.chosen && !!takeOffered(shown)}
        onRest={() => sender.send(head.batch.items)}
        onOutOfDate={() => sender.send(head.outOfDate.items, { replace: true })}
      />
      {isPictured ? (
        <Workspace
          stageClassName="filmStage"
          stage={
            shown ? (
              <FilmStageForShot
                key={shown.shot.id}
                data={data}
                fresh={fresh}
                autoplay={autoplay}
                onBoard={onBoard}
                facts={shown}
                decision={
                  <FilmDecision
                    {...shared}
                    onBoard={shown.picture && shown.unvoiced ? goToRead : onBoard}
                    facts={shown}
                    hideAccount={info.hideAccount}
                    onFilm={(words) => sender.film(shown, words)}
                  />
                }
                onChoose={writable ? (take) => choose(shown.shot, take) : undefined}
                onWatched={watched}
                onAutoplayed={() => setAutoplay(undefined)}
                onNext={toDirect && (() => select(toDirect.shot.id))}
              />
            ) : (
              <p className="filmStage-none">{t("episode:film.chooseShot")}</p>
            )
          }
          inspector={
            shown && (
              <FilmShotInspector
                key={shown.shot.id}
                {...shared}
                facts={shown}
                revoices={providerConnected(providers.find(({ id }) => id === "elevenlabs"))}
                onRevoice={(request) => sender.revoice(shown.shot, request)}
              />
            )
          }
          reel={
            <FilmReel facts={facts} priceOf={priceOf} format={show.format} fresh={freshShots} />
          }
          {...(shown && { inspectorLabel: t("episode:film.shot", { n: shown.n }) })}
        />
      ) : (
        <Workspace stage={<FilmEmpty shots={facts.length} format={show.format} />} />
      )}
    </>
  );
}
