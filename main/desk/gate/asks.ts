import * as v from "valibot";
import { findProvider } from "../../../shared/catalog/providers.ts";
import { STATS_MODES, STATS_SOURCES, type StatsChoice } from "../../../shared/counts.ts";
import { offersCrew } from "../../../shared/crews/copies.ts";
import { CREW_GROUPS } from "../../../shared/crews/crews.ts";
import { CREW_NAME_MAX, isOwnCrew, STYLE_NOTE_MAX } from "../../../shared/crews/ownFile.ts";
import {
  FEEDBACK_FROM,
  FEEDBACK_KINDS,
  FEEDBACK_ROOMS,
  type FeedbackDraft,
} from "../../../shared/feedback.ts";
import type { TakeReference, TakeRole } from "../../../shared/records.ts";
import {
  amount,
  anyNumber,
  anyText,
  closed,
  count,
  either,
  flag,
  hex,
  listOf,
  matching,
  maybe,
  pick,
  type Rule,
  type RulesOf,
  recordId,
  textOf,
  wholeOf,
} from "../../../shared/rules.ts";
import { FORMAT_IDS } from "../../../shared/show/formats.ts";
import { crewAdjustment, crewRead, style, targetSec } from "../../../shared/show/schemas.ts";
import type { CreateShowInput } from "../../../shared/show/startShow.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { FEEDBACK_ID } from "../../services/feedback/request.ts";
import { SAMPLE_ID } from "../../store/samples.ts";

/** The shapes of what the window may send. */

/** The arguments of a call. Later ones than these are let through. */
export const call = (...args: Rule[]): Rule => v.looseTuple(args);
export const exactly = (...args: Rule[]): Rule => v.strictTuple(args);

/* Writing */

export const writeAsk = either([
  closed({ what: pick(["show"]) }),
  closed({ what: pick(["episode"]), n: count }),
  closed({
    what: pick(["rewrite"]),
    productionId: recordId,
    shotId: maybe(anyText),
    note: anyText,
  }),
  closed({ what: pick(["recap"]), productionId: recordId }),
]);

export const agentTask = either([
  closed({ task: pick(["show", "originality"]) }),
  closed({ task: pick(["episode"]), n: count }),
  closed({
    task: pick(["rewrite"]),
    productionId: recordId,
    shotId: maybe(anyText),
    note: anyText,
  }),
  closed({ task: pick(["watch", "recap"]), productionId: recordId }),
]);

export const rereadAsk = either([
  closed({ draftId: recordId, what: pick(["show"]) }),
  closed({ draftId: recordId, what: pick(["episode"]), n: count }),
  closed({
    draftId: recordId,
    what: pick(["rewrite"]),
    productionId: recordId,
    shotId: maybe(anyText),
  }),
]);

const styleNote = maybe(textOf(STYLE_NOTE_MAX));

export const newShow = v.pipe(
  closed({
    format: pick(FORMAT_IDS),
    idea: anyText,
    style,
    styleNote,
    language: v.pipe(textOf(80), v.minLength(1)),
    targetSec,
    seasonSize: maybe(wholeOf(1, 60)),
    script: maybe(anyText),
    crew: maybe(anyText),
    ownHash: maybe(hex(16)),
  } satisfies RulesOf<CreateShowInput>),
  v.check(({ format, crew }) => crew === undefined || isOwnCrew(crew) || offersCrew(format, crew)),
);

/* Crews of one's own */

const ownCrew = v.pipe(
  v.string(),
  v.check((id) => isOwnCrew(id)),
);
/** Before it is cleaned. */
export const crewName = v.pipe(textOf(4 * CREW_NAME_MAX), v.minLength(1));
const adjustment = closed(crewAdjustment);
const asRead = { id: ownCrew, rev: count };

export const ownCrewRead = closed(asRead);
export const saveCrewAsk = closed({ ...crewRead, adjustment, name: crewName });
export const renameCrewAsk = closed({ ...asRead, name: crewName });
export const removeCrewAsk = closed({
  id: ownCrew,
  rev: maybe(count),
  fingerprint: maybe(hex(32)),
});
export const editCrewAsk = closed({
  ...asRead,
  adjustment,
  asNew: maybe(closed({ name: crewName })),
});
export const updateCrewAsk = closed({
  ...asRead,
  version: count,
  take: listOf(pick(CREW_GROUPS), CREW_GROUPS.length),
});
export const declineCrewAsk = closed({ ...asRead, version: count });
export const createCrewAsk = v.pipe(
  closed({
    format: pick(FORMAT_IDS),
    base: anyText,
    adjustment,
    name: crewName,
    starts: closed({ targetSec, style, styleNote }),
  }),
  v.check(({ format, base }) => offersCrew(format, base)),
);

/* Takes */

/** The kind of what each role of a take asks for. */
export const ROLE_KINDS = {
  look: "image",
  portrait: "image",
  body: "image",
  place: "image",
  picture: "image",
  read: "voice",
  revoice: "voice",
  clip: "video",
  lips: "video",
  music: "music",
} as const satisfies Partial<Record<TakeRole, TakeRequest["kind"]>>;

const ROLES = Object.keys(ROLE_KINDS) as (keyof typeof ROLE_KINDS)[];

const takeRequest = closed({
  kind: pick(["image", "video", "voice", "music"]),
  modelKey: anyText,
  prompt: anyText,
  presets: closed({ camera: maybe(anyText), look: maybe(anyText) }),
  params: closed({
    ratio: maybe(anyText),
    resolution: maybe(anyText),
    durationSec: maybe(anyNumber),
    audio: maybe(flag),
    voiceId: maybe(anyText),
    voiceName: maybe(anyText),
  }),
  references: v.array(
    closed({
      path: anyText,
      role: pick(["reference", "first_frame", "last_frame", "audio"]),
      characterId: maybe(anyText),
    } satisfies RulesOf<TakeReference>),
  ),
  links: maybe(
    closed({
      productionId: maybe(anyText),
      shotId: maybe(anyText),
      characterId: maybe(anyText),
      placeId: maybe(anyText),
      role: maybe(pick(ROLES)),
    }),
  ),
  madeOf: maybe(anyText),
} satisfies RulesOf<TakeRequest>);

export const requestsOf = (least: number, most: number): Rule =>
  v.pipe(v.array(takeRequest), v.minLength(least), v.maxLength(most));
export const prices = v.array(amount);

/* The rest */

export const provider = v.pipe(
  v.string(),
  v.check((id) => findProvider(id) !== undefined),
);
export const languagePreference = pick(["en", "fr", "system"]);
export const sampleId = matching(SAMPLE_ID);
export const mediaPath = v.pipe(textOf(1024), v.minLength(1));
export const cutForm = pick(["board", "cut"]);
export const exportAsk = closed({
  productionId: recordId,
  mp4: flag,
  srt: flag,
  thumbnail: flag,
  editor: flag,
  post: flag,
});
export const ownPictureAsk = closed({
  productionId: recordId,
  shotId: textOf(100),
  use: pick(["picture", "last"]),
});

/* Counts and feedback */

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/;
export const countsMode = pick(STATS_MODES);
export const countsChoice = closed({
  on: flag,
  mode: maybe(countsMode),
  source: pick(STATS_SOURCES),
} satisfies RulesOf<StatsChoice>);
export const countsMessage = matching(UUID);

export const feedbackDraft = closed({
  kind: pick(FEEDBACK_KINDS),
  /** Twice what a note may hold: its own words say that it is too long. */
  text: v.pipe(textOf(8000), v.minLength(1)),
  from: pick(FEEDBACK_FROM),
  room: pick(FEEDBACK_ROOMS),
  details: flag,
} satisfies RulesOf<FeedbackDraft>);
export const feedbackNote = matching(FEEDBACK_ID);
