import { changedGroups } from "../../shared/crews/adjust.ts";
import { offersCrew } from "../../shared/crews/copies.ts";
import { CREW_RELEASES, type CrewReleases, releasesOf } from "../../shared/crews/crews.ts";
import { withTestReleases } from "../../shared/crews/offers.ts";
import { isOwnCrew } from "../../shared/crews/ownFile.ts";
import type { Crewed } from "../../shared/crews/reading.ts";
import { stamped } from "../../shared/crews/reset.ts";
import type { FolderState } from "../../shared/folder.ts";
import type { Crew, FormatId } from "../../shared/records.ts";
import { isWriting } from "../../shared/task.ts";
import { isRecord } from "../../shared/values.ts";
import { isWordKey, type Translate } from "../app/words.ts";

/** A show's crew as its page and its episodes tell of it. */

let withTests: CrewReleases | undefined;

/** The releases in force. A development desk may offer one more of each crew. */
export function useCrewReleases(): CrewReleases {
  if (!mivo.boot.info.testCrewUpdate) return CREW_RELEASES;
  withTests ??= withTestReleases(CREW_RELEASES);
  return withTests;
}

export function crewDisplayName(
  t: Translate,
  { id, name }: Pick<Crew, "id" | "name">,
  format: FormatId,
): string {
  const key = `show:crew.${id}.name` as const;
  return name || (offersCrew(format, id) && isWordKey(key) ? t(key) : id);
}

const areTexts = (values: readonly unknown[]): boolean =>
  values.every((value) => typeof value === "string");

/** Whether a copy's record holds what the crew rules read: a folder may have been edited by hand. */
export function isWellFormed({ models, rules = [], averageShotSec = 1, origin }: Crew): boolean {
  const { id, version, hash } = origin?.release ?? {};
  const hasRelease = areTexts([id, hash]) && typeof version === "number";
  return (
    isRecord(models) &&
    areTexts(Object.values(models)) &&
    Array.isArray(rules) &&
    areTexts(rules) &&
    averageShotSec > 0 &&
    (origin === undefined || hasRelease)
  );
}

/** Whether the creator changed the crew that the show took. A copy that does not read was not adjusted. */
export function hasAdjustments(show: Crewed, releases: CrewReleases = CREW_RELEASES): boolean {
  const copy = show.crew && isWellFormed(show.crew) && stamped(show, releases);
  if (!copy || !releasesOf(releases, copy.id)) return false;
  return changedGroups({ copy, format: show.format, releases }).length > 0;
}

/** Whether the writer writes the show now. Its crew rests meanwhile. */
export const draftStreaming = ({ drafts }: Pick<FolderState, "drafts">): boolean =>
  drafts.some(({ status, task }) => status === "streaming" && isWriting(task));

/** The crew among a show's facts. One that nobody can name any more is left out. */
export function crewLabel(t: Translate, show: Crewed, releases: CrewReleases): string | undefined {
  const { crew, format } = show;
  if (!crew || !(isOwnCrew(crew.id) || offersCrew(format, crew.id))) return undefined;
  const name = crewDisplayName(t, crew, format);
  return hasAdjustments(show, releases) ? t("show:crewMenu.adjusted", { name }) : name;
}
