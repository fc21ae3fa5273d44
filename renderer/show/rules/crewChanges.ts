import { offersCrew } from "../../../shared/crews/copies.ts";
import { CREW_SCHEMA, type CrewReleases } from "../../../shared/crews/crews.ts";
import { crewOffer } from "../../../shared/crews/offers.ts";
import { isOwnCrew, type OwnCrewEntry } from "../../../shared/crews/ownFile.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import { adjustable } from "../../../shared/crews/reset.ts";
import type { FolderState } from "../../../shared/folder.ts";
import type { Show } from "../../../shared/records.ts";
import { seasonLength } from "../../../shared/show/season.ts";
import { hasAdjustments, isWellFormed } from "../../ui/crews.ts";

/** What the creator may change about the crew of an open show. */

export interface CrewChanges {
  /** Role by role. */
  adjust: boolean;
  /** Its release has to be taken anew before it can be adjusted. */
  updateFirst: boolean;
  /** For another crew, from the next episode on. */
  change: boolean;
  /** Back to how Mivo made it. */
  back: boolean;
  /** There are crews of the creator's own. */
  yours: boolean;
}

/** The id of the released crew that a show has, while its format offers it. */
export const releasedCrewOf = ({ format, crew }: Show): string | undefined =>
  crew && offersCrew(format, crew.id) ? crew.id : undefined;

/** Where the folder is only read there is nothing to change. */
export const NO_CREW_CHANGES: CrewChanges = {
  adjust: false,
  updateFirst: false,
  change: false,
  back: false,
  yours: false,
};

export function crewChangesOf(
  show: Show,
  productions: FolderState["productions"],
  releases: CrewReleases,
  own: readonly OwnCrewEntry[],
): CrewChanges {
  const isReadable =
    show.crew !== undefined && isWellFormed(show.crew) && crewOf(show).schema >= CREW_SCHEMA;
  const isReleased = releasedCrewOf(show) !== undefined;
  const adjust = isReadable && adjustable(show, releases);
  return {
    adjust,
    updateFirst: isReadable && !adjust && crewOffer(show, releases)?.earlier === true,
    change:
      isReadable &&
      show.format !== "film" &&
      (isReleased || isOwnCrew(show.crew?.id)) &&
      productions.length < seasonLength(show),
    back: isReadable && isReleased && hasAdjustments(show, releases),
    yours: own.length > 0,
  };
}
