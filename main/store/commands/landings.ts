import { isRecordId } from "../../../shared/rules.ts";
import { ownPictureTake } from "../../../shared/takes/ownPictures.ts";
import { generationFile } from "../paths.ts";
import { changed } from "./changed.ts";
import { type CommandState, type Commands, refuse } from "./command.ts";
import { landEpisode, landRewrite } from "./landEpisode.ts";
import { landShow } from "./landShow.ts";
import { landWatch } from "./landWatch.ts";
import { requireProduction, requireShow } from "./lookUps.ts";
import { pick } from "./picks.ts";
import { putProduction, putShow, replaceShot } from "./putRecords.ts";

/** The desk's own changes: answers of the writer, a rendered cut, and the creator's pictures. */
export const LANDINGS: Commands<
  | "landShow"
  | "landEpisode"
  | "landRewrite"
  | "landWatch"
  | "landOriginality"
  | "landRecap"
  | "cutRendered"
  | "landOwnPicture"
> = {
  landShow,
  landEpisode,
  landRewrite,
  landWatch,

  landOriginality: (state, { at, of, findings }) =>
    changed(state, [putShow(state, { ...requireShow(state), originality: { at, of, findings } })]),

  landRecap: (state, { storySoFar }) =>
    changed(state, [putShow(state, { ...requireShow(state), storySoFar })]),

  cutRendered(state, { productionId, path }, context) {
    const production = requireProduction(state, productionId);
    return changed(state, [putProduction({ ...production, cut: path }, context)]);
  },

  /** The take stays in the folder when the pick is undone. */
  landOwnPicture(state, { productionId, shotId, use, take: brought }, context) {
    const production = requireProduction(state, productionId);
    const { format } = requireShow(state);
    refuseTakenId(state, brought.id);
    const at = context.now;
    const take = ownPictureTake({ ...brought, format, productionId, shotId, use, at });
    const picked = replaceShot(production, shotId, (shot, sequence) => [
      pick(state, { productionId, shotId, slot: use }, take, shot, sequence),
    ]);
    const { patch, ...result } = changed(state, [putProduction(picked, context)]);
    const added = { file: generationFile(take.id), next: take };
    return { ...result, patch: { changes: [added, ...patch.changes] } };
  },
};

function refuseTakenId(state: CommandState, id: string): void {
  if (!isRecordId(id)) refuse({ code: "unknown_record", file: generationFile(id) });
  if (state.generation(id) !== null) refuse({ code: "take_exists", id });
}
