import { offersCrew } from "../../../shared/crews/copies.ts";
import { makesHash } from "../../../shared/crews/hashes.ts";
import type { Crew, FormatId, Show } from "../../../shared/records.ts";
import type { Translate } from "../../app/words.ts";
import { crewDisplayName, hasAdjustments } from "../../ui/crews.ts";

/** Whether an episode is made otherwise than its show would make it now. A film has only its show's crew. */
export const hasOwnCrew = (show: Pick<Show, "format" | "crew">, crew: Crew | undefined): boolean =>
  show.format !== "film" &&
  crew !== undefined &&
  show.crew !== undefined &&
  makesHash(crew, show.format) !== makesHash(show.crew, show.format);

/** The crews of an episode and of its show, worded so that they are told apart. */
export function crewLabels(
  t: Translate,
  format: FormatId,
  ofEpisode: Crew,
  ofShow: Crew,
): { episode: string; show: string } {
  const nameOf = (crew: Crew): string => crewDisplayName(t, crew, format);
  const isAdjusted = (crew: Crew): boolean => hasAdjustments({ format, crew });
  const told = (crew: Crew, name: string): string =>
    isAdjusted(crew) ? t("show:crewMenu.adjusted", { name }) : name;

  if (ofEpisode.id !== ofShow.id) {
    return { episode: told(ofEpisode, nameOf(ofEpisode)), show: told(ofShow, nameOf(ofShow)) };
  }
  const readsAlike =
    ofEpisode.version === ofShow.version && isAdjusted(ofEpisode) === isAdjusted(ofShow);
  if (readsAlike || !offersCrew(format, ofEpisode.id)) {
    const name = nameOf(ofShow);
    return { episode: t("episode:crew.earlier", { name: nameOf(ofEpisode) }), show: name };
  }
  const versioned = (crew: Crew): string => told(crew, `${nameOf(crew)} ${crew.version}`);
  return { episode: versioned(ofEpisode), show: versioned(ofShow) };
}
