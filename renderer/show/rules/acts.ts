import type { Production, Shot, Show } from "../../../shared/records.ts";
import { seasonLength } from "../../../shared/show/season.ts";
import type { WrittenStep } from "../../../shared/writer/keptAnswers.ts";
import type { EpisodeStep } from "../../app/steps.ts";
import { shotsOf } from "../../takes/slots.ts";

/** How far a show has come, and what its creator does next. */

export type Episode = Production & { episode: number };

/** The first one first. A production without a number is none. */
export const episodesInOrder = (productions: readonly Production[]): Episode[] =>
  productions
    .filter((production): production is Episode => typeof production.episode === "number")
    .sort((one, other) => one.episode - other.episode);

const isFilmed = ({ selectedTake, attached, still }: Shot): boolean =>
  Boolean(selectedTake || attached || still);

/** The step that an episode is at. */
export function episodeStepOf(production: Production): EpisodeStep | "done" {
  const shots = shotsOf(production);
  const filmed = shots.filter(isFilmed).length;
  if (shots.length > 0 && filmed === shots.length) return production.cut ? "done" : "cut";
  if (filmed > 0) return "film";
  return shots.some(({ picture }) => picture) ? "board" : "script";
}

export type WriterAct =
  | { act: "writeShow" }
  | { act: "writeEpisode"; n: number }
  | { act: "continue"; id: string; n: number };

/** Nothing while the show is being written, and when all of it is made. */
export function nextWriterAct(
  show: Pick<Show, "format" | "seasonSize" | "plan">,
  productions: readonly Production[],
  isWriting: boolean,
): WriterAct | undefined {
  if (isWriting) return undefined;
  if (show.plan.length === 0) return { act: "writeShow" };
  const last = episodesInOrder(productions).at(-1);
  if (!last) return { act: "writeEpisode", n: 1 };
  const { id, episode: n } = last;
  if (episodeStepOf(last) !== "done") return { act: "continue", id, n };
  const isWhole = show.format === "film" || n >= seasonLength(show);
  return isWhole ? undefined : { act: "writeEpisode", n: n + 1 };
}

/** A new show is written together with its first episode. */
export const FIRST_WRITING_STEPS: readonly WrittenStep[] = [
  { what: "show" },
  { what: "episode", n: 1 },
];

/** What the writer does for an act; none for one that only opens an episode. */
export function stepsOfAct(act: WriterAct | undefined): readonly WrittenStep[] | undefined {
  if (act?.act === "writeShow") return FIRST_WRITING_STEPS;
  return act?.act === "writeEpisode" ? [{ what: "episode", n: act.n }] : undefined;
}
