import type { Shot, Take } from "../../../shared/records.ts";
import { takeOf } from "../../../shared/takes/landed.ts";
import { isOnItsWay } from "../../../shared/takes/money.ts";
import { hasOwnClip, type WorkItem } from "../../takes/plan.ts";
import { type FinishedTake, isFinished, slotKeyOf, slotView } from "../../takes/slots.ts";
import type { EpisodeData } from "../state/data.ts";
import { type FilmFailure, lastFailure } from "./failure.ts";

/** How each shot stands in the film step, read from the folder's records alone. */

export type FilmShotState =
  | "held"
  | "running"
  | "noPicture"
  | "outOfDate"
  | "chosen"
  | "failed"
  | "uncertain"
  | "voiceFirst"
  | "notFilmed";

type Flag =
  "still" | "pictured" | "running" | "chosen" | "outOfDate" | "failed" | "uncertain" | "unvoiced";

/** A chosen clip hides what became of a later retake. */
function filmShotState(is: Readonly<Record<Flag, boolean>>): FilmShotState {
  if (is.still) return "held";
  if (is.running) return "running";
  if (!is.pictured) return "noPicture";
  if (is.chosen) return is.outOfDate ? "outOfDate" : "chosen";
  if (is.failed) return "failed";
  if (is.uncertain) return "uncertain";
  return is.unvoiced ? "voiceFirst" : "notFilmed";
}

/* The facts of a shot */

export interface FilmShotFacts {
  shot: Shot;
  /** Its place in the episode, from 1. */
  n: number;
  item: WorkItem | undefined;
  /** What the clip is filmed from. */
  picture: FinishedTake | undefined;
  /** Those that landed, the newest first. */
  clips: FinishedTake[];
  chosen: FinishedTake | undefined;
  /** The newest clip, whatever became of it. */
  newest: Take | undefined;
  /** None while a landed clip is about to be chosen, though `state` says "running" then too. */
  running: Take | undefined;
  lost: Take | undefined;
  failure: FilmFailure | undefined;
  /** Its line must be read before it is filmed, which a shot that is held never is. */
  unvoiced: boolean;
  state: FilmShotState;
}

type Episode = Pick<EpisodeData, "state" | "production" | "shots" | "work">;

/** In the episode's order. */
export const filmFacts = (episode: Episode): FilmShotFacts[] =>
  episode.shots.map((shot, at) => factsOf(episode, shot, at + 1));

function factsOf({ state, production, work }: Episode, shot: Shot, n: number): FilmShotFacts {
  const place = { productionId: production.id, shotId: shot.id };
  const takes = state.generations.filter(
    ({ links }) => links?.productionId === place.productionId && links.shotId === place.shotId,
  );
  const records = { state: { ...state, generations: takes } };
  const clips = slotView(records, { kind: "clip", ...place });
  const item = work?.film.find(({ key }) => key === slotKeyOf({ kind: "clip", ...place }));

  const { newest, running } = clips;
  const picture = finishedIn(state.generations, shot.picture);
  const chosen = finishedIn(state.generations, shot.selectedTake);
  const lost = running ? undefined : clips.lost;
  const failure = running ? undefined : lastFailure(takes.filter(({ kind }) => kind === "video"));
  const unvoiced = !shot.still && item?.needsRead === true;
  return {
    shot,
    n,
    item,
    picture,
    clips: clips.takes,
    chosen,
    newest,
    running,
    lost,
    failure,
    unvoiced,
    state: filmShotState({
      still: shot.still === true,
      pictured: picture !== undefined,
      running: running !== undefined || isBeingChosen(item, takes),
      chosen: chosen !== undefined || hasOwnClip(shot),
      outOfDate: item?.outOfDate === true,
      failed: failure !== undefined,
      uncertain: lost !== undefined,
      unvoiced,
    }),
  };
}

/** The take that a shot names, which may have been made for another one. */
function finishedIn(takes: readonly Take[], id: string | undefined): FinishedTake | undefined {
  const take = takeOf(takes, id);
  return take && isFinished(take) ? take : undefined;
}

/** No clip is being made and yet the item waits, though not for another voice. */
const isBeingChosen = (item: WorkItem | undefined, takes: readonly Take[]): boolean =>
  item?.running === true &&
  !takes.some((take) => isOnItsWay(take) && take.links?.role === "revoice");

/* Which shot comes next */

const ATTENTION: ReadonlySet<FilmShotState> = new Set([
  "notFilmed",
  "failed",
  "uncertain",
  "outOfDate",
]);

export const needsAttention = (state: FilmShotState): boolean => ATTENTION.has(state);

const FILMED: ReadonlySet<FilmShotState> = new Set(["chosen", "outOfDate", "running"]);

/** The first clip is watched before the rest are filmed; then whatever wants the creator. */
export function filmShotToShow(
  shots: readonly { id: string; state: FilmShotState }[],
): string | undefined {
  const filmed = shots.filter(({ state }) => FILMED.has(state));
  const isFirstClip = filmed.length === 1 && shots.some(({ state }) => state === "notFilmed");
  const shown = isFirstClip ? filmed[0] : shots.find(({ state }) => needsAttention(state));
  return (shown ?? shots[0])?.id;
}

/** The next item that passes, round the list; never the current one. */
export function nextInCycle<T>(
  list: readonly T[],
  current: T | undefined,
  test: (item: T) => boolean,
): T | undefined {
  const at = current === undefined ? -1 : list.indexOf(current);
  const round = [...list.slice(at + 1), ...list.slice(0, Math.max(0, at))];
  return round.find(test);
}
