/*
 * Answers the commands that change which crew a show or one episode has. Each handler checks that
 * the show, or the release on offer, is still what the intent was based on, has the shared crew
 * functions make the new crew, and answers through `changed`, which adds the Undo. A check that
 * fails throws a refusal, so there is no partly made answer.
 */
import { adjustedCopy, checkAdjustment, keptChoices } from "../../../shared/crews/adjust.ts";
import { newShowCrew, offersCrew } from "../../../shared/crews/copies.ts";
import { CREW_GROUPS, CREW_SCHEMA } from "../../../shared/crews/crews.ts";
import { crewHash, isAsRead } from "../../../shared/crews/hashes.ts";
import { crewUpdate } from "../../../shared/crews/merge.ts";
import { crewOffer, declined } from "../../../shared/crews/offers.ts";
import { isOwnCrew } from "../../../shared/crews/ownFile.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import { adjustable, resetCopy, stamped } from "../../../shared/crews/reset.ts";
import type { CrewRead } from "../../../shared/intents.ts";
import type { Crew, Show } from "../../../shared/records.ts";
import { copy, patched } from "../../../shared/values.ts";
import { wholeShow } from "../wholeRecords.ts";
import { changed } from "./changed.ts";
import {
  type CommandContext,
  type CommandResult,
  type CommandState,
  type Commands,
  refuse,
} from "./command.ts";
import { refuseUnreadableEpisodes, requireProduction, requireShow } from "./lookUps.ts";
import { putProduction, putShow } from "./putRecords.ts";

/** The changes of the crew that a show, or one of its episodes, is written and filmed with. */

/** The show, when its crew and episodes are still those that the creator's panel had read. */
function showAsRead(state: CommandState, read: CrewRead): Show {
  const show = requireShow(state);
  // Has to come before the comparison, which goes over the list of productions: an episode that
  // does not read could be absent from it.
  refuseUnreadableEpisodes(state);
  return isAsRead(read, wholeShow(show), state.productions()) ? show : refuse({ code: "stale" });
}

/** The crew copy of a show that was not made before crews. */
function requireCrew(show: Show): Crew {
  const { crew } = show;
  return crew && crewOf(show).schema >= CREW_SCHEMA ? crew : refuse({ code: "show_before_crews" });
}

/**
 * Replaces the crew whole and keeps the other members of the show. A handler that changes another
 * member too passes in a show that is already patched, as `adjustShowCrew` does with `models`.
 */
const changeCrew = (state: CommandState, show: Show, crew: Crew): CommandResult =>
  changed(state, [putShow(state, { ...show, crew: copy(crew) })]);

function ownCrew(
  { format }: Show,
  id: string,
  ownHash: string | undefined,
  context: CommandContext,
): Crew {
  // A crew that is gone and one that was edited since the panel read it are refused with different
  // codes. The hash is taken for the show's format, so the one in the intent must be as well.
  const own = context.ownCrew(id, format) ?? refuse({ code: "own_crew_gone" });
  return crewHash(own, format) === ownHash ? own : refuse({ code: "stale" });
}

export const CREW_EDITS: Commands<
  | "setShowCrew"
  | "adjustShowCrew"
  | "resetShowCrew"
  | "updateShowCrew"
  | "declineCrewUpdate"
  | "useShowCrew"
> = {
  setShowCrew(state, intent, context) {
    const show = showAsRead(state, intent);
    // Only the schema is asked for, not a crew on the show as in `requireCrew`, since the old one
    // is replaced whole.
    if (crewOf(show).schema < CREW_SCHEMA) refuse({ code: "show_before_crews" });
    if (isOwnCrew(intent.crew)) {
      return changeCrew(state, show, ownCrew(show, intent.crew, intent.ownHash, context));
    }
    if (!offersCrew(show.format, intent.crew)) refuse({ code: "crew_of_another_format" });
    return changeCrew(state, show, newShowCrew(show.format, intent.crew));
  },

  adjustShowCrew(state, intent, context) {
    const show = showAsRead(state, intent);
    const base = stamped({ ...show, crew: requireCrew(show) }, context.releases);
    if (!base || !adjustable(show, context.releases)) return refuse({ code: "not_adjustable" });
    // The check and the making of the copy share these values, so what is checked is what gets
    // made.
    const adjusting = { copy: base, format: show.format, adjustment: intent };
    const { catalog, releases, ownAs } = context;
    const unfit = checkAdjustment({ ...adjusting, catalog, show, clear: intent.clear });
    if (unfit) refuse(unfit);
    // `ownAs` is spread last, so its id and name replace those of the adjusted copy. Without it
    // nothing is overlaid.
    const adjusted = { ...adjustedCopy({ ...adjusting, releases }), ...ownAs };
    const kept = keptChoices(show, intent.clear);
    // When no choice is kept, undefined is passed on rather than an empty object.
    const models = Object.keys(kept).length > 0 ? kept : undefined;
    return changeCrew(state, patched(show, { models }), adjusted);
  },

  resetShowCrew(state, intent, context) {
    const show = showAsRead(state, intent);
    const crew = resetCopy(show, context.releases) ?? refuse({ code: "no_update" });
    return changeCrew(state, show, crew);
  },

  updateShowCrew(state, { version, written, writing, keep }, { releases }) {
    const show = requireShow(state);
    const offer = crewOffer(show, releases);
    refuseUnreadableEpisodes(state);
    const hasEpisodes = state.productions().length > 0;
    // The offer must still be the version the creator saw, and `written` must still be true of the
    // show. If the panel saw no episodes and one was made since, false meets true and the update
    // is refused.
    if (offer?.release.version !== version || !show.crew || written !== hasEpisodes) {
      return refuse({ code: "no_update" });
    }
    // An empty `keep` passes; a single unknown group refuses the whole update.
    if (!keep.every((group) => CREW_GROUPS.includes(group))) refuse({ code: "no_update" });
    const { result } = crewUpdate({
      copy: show.crew,
      format: show.format,
      origin: offer.origin,
      release: offer.release,
      written,
      writing,
      keep,
      releases,
    });
    return changeCrew(state, show, result);
  },

  declineCrewUpdate(state, { version }, { releases }) {
    const show = requireShow(state);
    const offer = crewOffer(show, releases);
    // Declining holds for the version named only: when another release is on offer by now, nothing
    // is declined.
    if (offer?.release.version !== version) return refuse({ code: "no_update" });
    const crew = declined(show, version, releases) ?? refuse({ code: "no_update" });
    return changeCrew(state, show, crew);
  },

  useShowCrew(state, { productionId }, context) {
    const show = requireShow(state);
    const production = requireProduction(state, productionId);
    const crew = copy(requireCrew(show));
    // Only the production is in the patch, so the show keeps its crew and the Undo touches this
    // one episode.
    return changed(state, [putProduction({ ...production, crew }, context)]);
  },
};
