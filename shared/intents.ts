import type { EpisodeAnswer, SceneProposal, ShotProposal, ShowAnswer } from "./answers.ts";
import type {
  Character,
  CharacterVoice,
  Crew,
  CrewRole,
  EpisodeSound,
  KnownNames,
  MusicPlan,
  OriginalityFinding,
  PlanBeat,
  Production,
  Sequence,
  Shot,
  Show,
  ShowPlace,
  WatchFinding,
} from "./records.ts";
import type { Patch } from "./values.ts";

/**
 * Every change to a show's records is one of these. In a patch a member that is absent keeps what is there,
 * and one that is present without a value removes it.
 */
export type ShowIntent = WindowIntent | MainIntent;

export type ShowFields = Pick<
  Show,
  | "title"
  | "logline"
  | "style"
  | "styleNote"
  | "language"
  | "targetSec"
  | "seasonSize"
  | "resolution"
  | "models"
  | "storySoFar"
  | "film"
  | "frame"
>;

export type ShotFields = Pick<
  Shot,
  | "description"
  | "camera"
  | "durationSec"
  | "characters"
  | "place"
  | "lips"
  | "still"
  | "sound"
  | "model"
  | "line"
  | "edit"
>;

/** What the crew panels had read when the creator decided. */
export interface CrewRead {
  expect: string;
  from: number;
}

export type CrewPace = "slow" | "crew" | "fast";
export type CrewGroup = CrewRole | "sound" | "writing";

export interface CrewAdjustment {
  models: {
    text: string;
    image: string;
    references: string | null;
    video: string;
    lines: string | null;
    wides: string | null;
  };
  pace?: CrewPace;
  sound: boolean;
  music?: MusicPlan;
  rules: string[];
}

export type ShotSlot = "picture" | "read" | "clip" | "last";
export type CharacterSlot = "portrait" | "body";

/** Null removes the field. */
export interface BriefPatch {
  audience?: string;
  centralPoint?: string;
  format?: string;
  tone?: string;
  lengthSec?: number;
  budgetUsd?: number | null;
  idea?: string | null;
}

/** The records that an Undo puts back, or expects to find. Null: no such record. */
export interface RestoredRecords {
  show?: Show | null;
  characters?: { id: string; record: Character | null }[];
  productions?: { id: string; record: Production | null }[];
}

export type WindowIntent =
  | { type: "editShow"; patch: Patch<ShowFields> }
  | ({ type: "setShowCrew"; crew: string; ownHash?: string } & CrewRead)
  | ({
      type: "adjustShowCrew";
      /** The show's own model choices that the adjustment takes back. */
      clear: ("text" | "image" | "video")[];
    } & CrewRead &
      CrewAdjustment)
  | ({ type: "resetShowCrew" } & CrewRead)
  | {
      type: "updateShowCrew";
      version: number;
      written: boolean;
      writing: boolean;
      keep: CrewGroup[];
    }
  | { type: "declineCrewUpdate"; version: number }
  | { type: "useShowCrew"; productionId: string }
  | { type: "editPlan"; plan: PlanBeat[] }
  | { type: "acceptPlan" }
  | { type: "editPlace"; place: ShowPlace }
  | { type: "removePlace"; id: string }
  | {
      type: "editCast";
      character: { id: string; name: string; role: string; look: string; personality: string };
    }
  | { type: "setVoice"; characterId: string; voice: CharacterVoice | null }
  | { type: "editShowShot"; productionId: string; shotId: string; patch: Patch<ShotFields> }
  | { type: "addShowShot"; productionId: string; afterShotId?: string }
  | { type: "removeShowShot"; productionId: string; shotId: string }
  | { type: "moveShowShot"; productionId: string; shotId: string; toIndex: number }
  | { type: "splitShowScene"; productionId: string; shotId: string }
  | { type: "joinShowScene"; productionId: string; shotId: string }
  | {
      type: "editShowScene";
      productionId: string;
      sceneId: string;
      patch: Patch<Pick<Sequence, "music">>;
      expect: Patch<Pick<Sequence, "music">>;
    }
  | {
      type: "pickForShot";
      productionId: string;
      shotId: string;
      slot: ShotSlot;
      takeId: string | null;
    }
  | { type: "pickForCharacter"; characterId: string; slot: CharacterSlot; takeId: string | null }
  | { type: "pickForPlace"; placeId: string; takeId: string | null }
  | { type: "pickLook"; takeId: string | null }
  | { type: "leaveWatchDrift"; productionId: string; shotId: string }
  | { type: "editEpisodeSound"; productionId: string; patch: Patch<EpisodeSound> }
  | RestoreIntent
  | { type: "editBrief"; productionId: string; patch: BriefPatch; expect: BriefPatch };

export interface RestoreIntent {
  type: "restoreShowRecords";
  records: RestoredRecords;
  expect: RestoredRecords;
}

/** The stretch of a clip that the cut plays, and how long it takes there. */
export interface PlayedClip {
  inSec: number;
  outSec: number;
  playedSec: number;
}

export type MainIntent =
  | { type: "landShow"; runId: string; answer: ShowAnswer }
  | {
      type: "landEpisode";
      runId: string;
      answer: EpisodeAnswer;
      crew?: Crew;
      known?: KnownNames;
    }
  | {
      type: "landRewrite";
      runId: string;
      productionId: string;
      shotId?: string;
      shots: ShotProposal[];
      scenes?: SceneProposal[];
      crew?: Crew;
      known?: KnownNames;
      /** By sequence, the shots as the writer read them: what is otherwise by now, the creator changed meanwhile. */
      read?: Shot[][];
    }
  | {
      type: "landWatch";
      productionId: string;
      runId: string;
      at: string;
      shots: WatchFinding[];
      /** By shot, what was watched of its clip. */
      clips?: Record<string, PlayedClip>;
    }
  | {
      type: "landOriginality";
      runId: string;
      at: string;
      of: string;
      findings: OriginalityFinding[];
    }
  | { type: "landRecap"; runId: string; storySoFar: string }
  | { type: "cutRendered"; productionId: string; path: string }
  | {
      type: "landOwnPicture";
      productionId: string;
      shotId: string;
      use: "picture" | "last";
      take: { id: string; path: string; mediaType: string; name: string };
    };

export type IntentType = ShowIntent["type"];
export type IntentOf<T extends IntentType> = Extract<ShowIntent, { type: T }>;

/** Why a change was refused; each code carries what its words need. */
export type RefusalRecord =
  | { code: "unknown_record" | "unreadable"; file: string }
  | { code: "too_many_places"; most: number }
  | { code: "scenes_past_length"; scenes: number }
  | { code: "take_exists"; id: string }
  | { code: "model_unfit"; role: CrewRole }
  | { code: "rules_too_long"; cap: "count" | "each" | "total" }
  | {
      code:
        | "unknown_shot"
        | "unknown_scene"
        | "no_scenes"
        | "scene_starts_here"
        | "scene_planned"
        | "not_landed"
        | "not_a_picture"
        | "wrong_task"
        | "check_first"
        | "crew_moved"
        | "moved_since"
        | "stale"
        | "show_before_crews"
        | "own_crew_gone"
        | "crew_of_another_format"
        | "no_update"
        | "not_adjustable"
        | "wrong_folder"
        | "folder_in_use"
        | "writing_running"
        | "already_settled"
        | "unwritable";
    };

/** What the window sends with a change: the folder and the revision of the view it was made on. */
export interface IntentEnvelope {
  intent: WindowIntent;
  rev: number;
  folder: string;
}

export type ApplyAnswer =
  | { ok: true; rev: number; inverse: WindowIntent | null; created?: Record<string, string> }
  | { ok: false; refusal: RefusalRecord; rev: number; message: string };
