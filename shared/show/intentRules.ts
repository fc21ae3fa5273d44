import * as v from "valibot";
import { CREW_GROUPS, CREWS } from "../crews/crews.ts";
import { isOwnCrew } from "../crews/ownFile.ts";
import type { IntentEnvelope, IntentOf, WindowIntent } from "../intents.ts";
import {
  anyText,
  closed,
  count,
  fits,
  flag,
  hex,
  listOf,
  maybe,
  orNull,
  pick,
  type Rule,
  type RulesOf,
  recordId,
  text,
  textOf,
  wholeOf,
} from "../rules.ts";
import { isRecord, own } from "../values.ts";
import {
  briefPatch,
  characterName,
  crewAdjustment,
  crewRead,
  place,
  plan,
  restoredRecords,
  scenePatch,
  shotPatch,
  showFields,
  sound,
  voice,
} from "./schemas.ts";

/** What the window may send as a change to a show's records. */

type Payload<Type extends WindowIntent["type"]> = RulesOf<Omit<IntentOf<Type>, "type">>;

/** The id of a crew that ships with the desk, of any format, or of one of the creator's own. */
const crewId = v.pipe(
  v.string(),
  v.check((id) => isOwnCrew(id) || CREWS.some((crew) => crew.id === id)),
);

// A shot that is gone is for the command to refuse: its words say so.
const shot = { productionId: recordId, shotId: text };
const takeId = orNull(recordId);

const PAYLOADS = {
  editShow: { patch: showFields },
  setShowCrew: { crew: crewId, ownHash: maybe(hex(16)), ...crewRead },
  adjustShowCrew: {
    clear: listOf(pick(["text", "image", "video"]), 3),
    ...crewRead,
    ...crewAdjustment,
  },
  resetShowCrew: crewRead,
  updateShowCrew: {
    version: count,
    written: flag,
    writing: flag,
    keep: listOf(pick(CREW_GROUPS), CREW_GROUPS.length),
  },
  declineCrewUpdate: { version: count },
  useShowCrew: { productionId: recordId },
  editPlan: { plan },
  acceptPlan: {},
  editPlace: { place },
  removePlace: { id: recordId },
  editCast: {
    character: closed({
      id: recordId,
      name: characterName,
      role: text,
      look: text,
      personality: text,
    } satisfies RulesOf<IntentOf<"editCast">["character"]>),
  },
  setVoice: { characterId: recordId, voice: orNull(voice) },
  editShowShot: { ...shot, patch: shotPatch },
  addShowShot: { productionId: recordId, afterShotId: maybe(text) },
  removeShowShot: shot,
  moveShowShot: { ...shot, toIndex: wholeOf(0) },
  splitShowScene: shot,
  joinShowScene: shot,
  editShowScene: {
    productionId: recordId,
    sceneId: recordId,
    patch: scenePatch,
    // The writer's own cue may be longer than one that the creator writes.
    expect: closed({ music: maybe(anyText) }),
  },
  pickForShot: { ...shot, slot: pick(["picture", "read", "clip", "last"]), takeId },
  pickForCharacter: { characterId: recordId, slot: pick(["portrait", "body"]), takeId },
  pickForPlace: { placeId: recordId, takeId },
  pickLook: { takeId },
  leaveWatchDrift: shot,
  editEpisodeSound: { productionId: recordId, patch: sound },
  restoreShowRecords: { records: restoredRecords, expect: restoredRecords },
  editBrief: { productionId: recordId, patch: briefPatch, expect: briefPatch },
} satisfies { [Type in WindowIntent["type"]]: Payload<Type> };

/** The rule of each of the window's intents, by type. */
const showSchemas: Readonly<Record<string, Rule>> = Object.fromEntries(
  Object.entries(PAYLOADS).map(([type, payload]) => [
    type,
    closed({ type: pick([type]), ...payload }),
  ]),
);

function isWindowIntent(value: unknown): value is WindowIntent {
  const type = isRecord(value) && typeof value.type === "string" ? value.type : "";
  const rule = own(showSchemas, type);
  return rule !== undefined && fits(rule, value);
}

const envelope = closed({
  intent: v.custom<WindowIntent>(isWindowIntent),
  rev: wholeOf(0),
  folder: textOf(200),
} satisfies RulesOf<IntentEnvelope>);

const isEnvelope = (value: unknown): value is IntentEnvelope => fits(envelope, value);

/** The envelope as it came, or null when anything in it does not fit. */
export const parseEnvelope = (value: unknown): IntentEnvelope | null =>
  isEnvelope(value) ? value : null;
