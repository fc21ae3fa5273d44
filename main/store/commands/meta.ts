import type { IntentType } from "../../../shared/intents.ts";

interface IntentMeta {
  from: "window" | "main";
  /** Whether the change is tested against the revision that the window had read. */
  stale: "rev" | "none";
}

const window: IntentMeta = { from: "window", stale: "rev" };
const main: IntentMeta = { from: "main", stale: "none" };

export const INTENT_META: Readonly<Record<IntentType, IntentMeta>> = {
  editShow: window,
  setShowCrew: window,
  adjustShowCrew: window,
  resetShowCrew: window,
  updateShowCrew: window,
  declineCrewUpdate: window,
  useShowCrew: window,
  editPlan: window,
  acceptPlan: window,
  editPlace: window,
  removePlace: window,
  editCast: window,
  setVoice: window,
  editShowShot: window,
  addShowShot: window,
  removeShowShot: window,
  moveShowShot: window,
  splitShowScene: window,
  joinShowScene: window,
  editShowScene: window,
  pickForShot: window,
  pickForCharacter: window,
  pickForPlace: window,
  pickLook: window,
  leaveWatchDrift: window,
  editEpisodeSound: window,
  landShow: main,
  landEpisode: main,
  landRewrite: main,
  landWatch: main,
  landOriginality: main,
  landRecap: main,
  cutRendered: main,
  landOwnPicture: main,
  restoreShowRecords: window,
  editBrief: window,
};

/** Refused while a show's writing streams into the folder: a crew never changes under a paid answer. */
export const CREW_CHANGES: ReadonlySet<IntentType> = new Set([
  "setShowCrew",
  "adjustShowCrew",
  "resetShowCrew",
  "updateShowCrew",
  "useShowCrew",
]);

/** Accepted only as this desk handed them out. */
export const HANDED_OUT_ONLY: ReadonlySet<IntentType> = new Set(["restoreShowRecords"]);
/** The most of them that are remembered. */
export const KEPT = 2000;
