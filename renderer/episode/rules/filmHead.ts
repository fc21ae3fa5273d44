import { isGone } from "../../../shared/catalog/gone.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { lineText, saidInSync } from "../../../shared/shots/freshness.ts";
import type { HeldTake } from "../../app/connection.ts";
import type { WorkItem, WorkPlan } from "../../takes/plan.ts";
import { cheapestUsd, requestsUsd, retakesOf } from "../../takes/prices.ts";
import { referencePath } from "../../takes/requests/pieces.ts";
import type { EpisodeData } from "../state/data.ts";
import type { FilmShotFacts } from "./filmState.ts";
import { type FilmNextStep, filmNextStep, itemShotId } from "./steps.ts";

/** What the head of the film step offers, what that costs, and what it says about it. */

export interface Batch {
  items: readonly WorkItem[];
  /** Null where one of them has no readable price. */
  usd: number | null;
  /** It would take the episode past its ceiling. */
  isOver: boolean;
}

export type FilmAdvice =
  | { say: "held"; held: HeldTake }
  /** The model is not offered now. `n` is the shot that it was chosen for, where it films no other. */
  | { say: "gone"; modelKey: string; n: number | undefined }
  | { say: "overCeiling" | "boardFirst" }
  | { say: "firstNote"; n: number }
  | { say: "redrawFirst" | "unpictured" | "unvoiced"; count: number };

export interface FilmHead {
  next: FilmNextStep;
  /** What comes next is paid for. */
  batch: Batch;
  /** Null where nobody needs to know, or can. */
  retakesUsd: number | null;
  outOfDate: Batch;
  /** Some shot is filmed: the others are "the other" ones. */
  hasClips: boolean;
  advice: FilmAdvice | undefined;
}

/** A clip begins with its shot's picture, and in some its line comes first. */
export const canFilm = ({ request, needsRead }: WorkItem): boolean =>
  referencePath(request, "first_frame") !== undefined && !needsRead;

interface Around {
  work: Pick<WorkPlan, "board" | "film">;
  catalog: Catalog;
  /** Every take of the episode. */
  takes: EpisodeData["state"]["generations"];
  /** Whether a price would take the episode past its ceiling. */
  over(usd: number | null): boolean;
  /** Why nothing can be made with a model just now. */
  heldReason(modelKey: string): HeldTake | undefined;
}

export function filmHead(facts: readonly FilmShotFacts[], around: Around): FilmHead {
  const { work, catalog, takes, over } = around;
  const shotIds = (items: readonly WorkItem[]) =>
    new Set(items.flatMap((i) => itemShotId(i) ?? []));
  const batchOf = (items: readonly WorkItem[]): Batch => {
    const { usd } = requestsUsd(
      items.map(({ request }) => request),
      catalog,
    );
    return { items, usd, isOver: items.length > 0 && over(usd) };
  };

  const filmable = work.film.filter(canFilm);
  const held = new Set(facts.flatMap(({ shot }) => (shot.still ? shot.id : [])));
  const next = filmNextStep(work.film, {
    pictured: shotIds(filmable),
    speaking: new Set(facts.flatMap(({ shot }) => (lineText(shot) ? shot.id : []))),
    held,
    tried: new Set(takes.flatMap(({ kind, links }) => (kind === "video" && links?.shotId) || [])),
  });
  const batch = batchOf(next.do === "first" ? [next.item] : next.do === "rest" ? next.items : []);
  const outOfDate = batchOf(filmable.filter((item) => item.outOfDate && !item.running));
  const clips = work.film.map(({ request }) => request);
  const isOver = batch.isOver || outOfDate.isOver || over(cheapestUsd(clips, catalog));
  return {
    next,
    batch,
    retakesUsd: next.do === "rest" ? retakesOf(batch.usd, batch.items.length) : null,
    outOfDate,
    hasClips: work.film.some((item) => item.done && !held.has(itemShotId(item) ?? "")),
    advice: adviceOn(next, facts, isOver, around),
  };
}

function adviceOn(
  next: FilmNextStep,
  facts: readonly FilmShotFacts[],
  isOver: boolean,
  { work, catalog, heldReason }: Around,
): FilmAdvice | undefined {
  const [held] = work.film.flatMap(({ request }) => heldReason(request.modelKey) ?? []);
  if (held) return { say: "held", held };
  if (isOver) return { say: "overCeiling" };
  for (const { shot, picture, item, n } of facts) {
    const { modelKey } = item?.request ?? {};
    if (picture && !shot.still && modelKey && isGone(catalog.video, modelKey)) {
      return { say: "gone", modelKey, n: shot.model ? n : undefined };
    }
  }
  const behind = shotsToRedraw(work);
  const count = work.film.filter((one) => isToFilm(one) && behind.has(itemShotId(one))).length;
  if (count > 0) return { say: "redrawFirst", count };
  if (next.do === "first") {
    const { n } = facts.find(({ item }) => item === next.item) ?? { n: 1 };
    return { say: "firstNote", n };
  }
  const unpictured = facts.filter(({ picture }) => !picture).length;
  const unvoiced = facts.filter(isToVoice).length;
  if (next.do === "board" && (unpictured > 0 || unvoiced === 0)) {
    return unpictured < facts.length ? { say: "boardFirst" } : undefined;
  }
  if (unpictured > 0) return { say: "unpictured", count: unpictured };
  return unvoiced > 0 ? { say: "unvoiced", count: unvoiced } : undefined;
}

/** Those whose picture the board calls out of date: a clip of it would be, too, once it is redrawn. */
export const shotsToRedraw = ({
  board,
}: Pick<WorkPlan, "board">): ReadonlySet<string | undefined> =>
  new Set(board.filter(({ outOfDate }) => outOfDate).map(itemShotId));

/** For the first time, or again. */
const isToFilm = ({ done, outOfDate, running }: WorkItem): boolean =>
  !running && (!done || outOfDate);

/** Other words that are laid over a shot ask for no other clip. */
const isToVoice = ({ unvoiced, shot, item }: FilmShotFacts): boolean =>
  unvoiced && (saidInSync(shot) || (item !== undefined && isToFilm(item)));

/** What a press of the shot's own films now, for the first time or again. */
export const takeOffered = ({
  shot,
  picture,
  unvoiced,
  item,
  state,
}: FilmShotFacts): WorkItem | undefined =>
  picture && !shot.still && !unvoiced && state !== "running" ? item : undefined;
