import type { RefusalRecord } from "../../shared/intents.ts";
import type { Translate } from "../strings/lookup.ts";
import type { LikenessCode } from "./likeness.ts";

/** A likeness answer that was refused names its picture. */
export type WordedRefusal = RefusalRecord | { code: LikenessCode; file?: string };

/** What the creator reads when a change was refused. */
export function refusalWords(refusal: WordedRefusal, translate: Translate): string {
  switch (refusal.code) {
    case "stale":
      return translate("errors.stale");
    case "wrong_folder":
      return translate("errors.wrongFolder");
    case "folder_in_use":
      return translate("errors.folderInUse");
    case "unknown_record":
      return unknownRecord(refusal.file, translate);
    case "unknown_shot":
      return translate("errors.unknownShot");
    case "unreadable":
      return translate("errors.unreadableRecord", { file: refusal.file });
    case "not_landed":
      return translate("errors.notLanded");
    case "moved_since":
      return translate("errors.movedSince");
    case "wrong_task":
      return translate("errors.wrongTask");
    case "already_settled":
      return translate("errors.alreadySettled");
    case "take_exists":
      return translate("errors.takeExists");
    case "crew_of_another_format":
      return translate("errors.crewOfAnotherFormat");
    case "show_before_crews":
      return translate("errors.showBeforeCrews");
    case "no_update":
      return translate("errors.noCrewUpdate");
    case "crew_moved":
      return translate("errors.crewMoved");
    case "model_unfit":
      return translate("errors.modelUnfit", { role: translate(`crewRoles.${refusal.role}`) });
    case "rules_too_long":
      return translate("errors.rulesTooLong");
    case "writing_running":
      return translate("errors.writingRunning");
    case "not_adjustable":
      return translate("errors.notAdjustable");
    case "unwritable":
      return translate("errors.crewUnwritable");
    case "own_crew_gone":
      return translate("errors.ownCrewGone");
    case "check_first":
      return translate("errors.checkFirstPick");
    case "too_many_places":
      return translate("errors.tooManyPlaces", { most: refusal.most });
    case "scenes_past_length":
      return translate("errors.scenesPastLength", { count: refusal.scenes });
    case "no_scenes":
      return translate("errors.noScenes");
    case "scene_starts_here":
      return translate("errors.sceneStartsHere");
    case "scene_planned":
      return translate("errors.scenePlanned");
    case "unknown_scene":
      return translate("errors.unknownScene");
    case "not_a_picture":
    case "kept_real":
    case "not_real":
    case "no_evidence": {
      const file = "file" in refusal ? (refusal.file ?? "") : "";
      return translate(`errors.likeness.${refusal.code}`, { file });
    }
  }
}

function unknownRecord(file: string, translate: Translate): string {
  if (file.startsWith("generations/")) return translate("errors.unknownTake");
  if (file.includes("drafts/")) return translate("errors.unknownDraft");
  if (file.startsWith("productions/")) return translate("errors.unknownProduction");
  return translate("errors.unknownRecord", { file });
}
