/*
 * Turns a take's request into the texts shown before it is paid for. takeFacts settles the model
 * and the request into plain values, and detailOf makes one line of them. LEAVING and BLOCKS pair
 * each sentence with a data record of the same event, so that code can act on the record without
 * parsing English. Nothing here tests whether a refusal applies: the caller picks the entry and
 * passes its values, and overBudget merely chooses between two wordings. TakeEstimate is the shape
 * that gathers price, detail, departures and a possible refusal.
 */
import { upToCents } from "../money.ts";
import { clipParams, pictureParams } from "./params.ts";
import { type PricedRequest, picturesOf } from "./takePrice.ts";
import type { FrameRole, MediaModel } from "./types.ts";

/**
 * What the creator is told of one take before it costs money: what is priced, what leaves the Mac and to whom,
 * and the one reason why it may not go.
 */

/* What is priced */

export type TakeFacts =
  | { kind: "video"; durationSec: number; resolution: string; audio: boolean }
  | { kind: "image"; resolution: string; references: number }
  | { kind: "music" }
  | { kind: "voice"; characters: number };

/**
 * Reads the request through the same helpers as takeUsd, so the line and the price rest on the
 * same settings. A change to how one of them counts or settles a value has to be made in the other
 * too.
 */
export function takeFacts(model: MediaModel, request: PricedRequest): TakeFacts {
  switch (model.kind) {
    case "image": {
      const { resolution } = pictureParams(model, request.params);
      // Recordings are left out of the count: two references and one audio give 2.
      return { kind: "image", resolution, references: picturesOf(request).length };
    }
    case "video": {
      // These are the values that clipParams settles on for this model, not the raw request, where
      // each of them may be missing.
      const { durationSec, resolution, audio } = clipParams(model, request.params);
      return { kind: "video", durationSec, resolution, audio };
    }
    case "voice":
      // String length counts UTF-16 units, so an emoji can count as 2 or more. estimateVoice is
      // given the same number.
      return { kind: "voice", characters: request.prompt.length };
    case "music":
      return { kind: "music" };
  }
}

/**
 * Adds a plain "s" above 1, so it suits regular nouns only. 1 gives "1 reference", 2 gives "2
 * references", and 0 would give "0 reference", which is why detailOf asks for more than 0 first.
 */
const counted = (count: number, thing: string): string =>
  `${count} ${thing}${count > 1 ? "s" : ""}`;

export function detailOf(facts: TakeFacts): string {
  switch (facts.kind) {
    case "video":
      return `${facts.durationSec} s · ${facts.resolution} · ${facts.audio ? "with sound" : "silent"}`;
    case "image": {
      // Without references the whole part goes, its separator included: "1 image · 1K" rather than
      // a line that ends in a dot.
      const references = facts.references > 0 ? ` · ${counted(facts.references, "reference")}` : "";
      return `1 image · ${facts.resolution}${references}`;
    }
    case "voice":
      return `${facts.characters} characters`;
    case "music":
      return "1 music piece";
  }
}

/* What leaves the Mac. `provider` is a display name, `model` a label, `names` are joined by commas. */

type Departure =
  | { what: "prompt"; provider: string; model: string }
  | { what: "references"; count: number; provider: string }
  | { what: "portrait_ids"; names: string; provider: string };

/**
 * One thing that leaves, told twice: `line` for the reader, `departure` for code.
 */
export interface Leaving {
  line: string;
  departure: Departure;
}

export const LEAVING = {
  prompt: (provider: string, model: string): Leaving => ({
    line: `Your prompt → ${provider} (${model})`,
    departure: { what: "prompt", provider, model },
  }),
  pictures: (count: number, provider: string): Leaving => ({
    line: `${counted(count, "reference image")} → ${provider}`,
    departure: { what: "references", count, provider },
  }),
  // Departure has no kind for sound, so the clip's sound is recorded as one reference. The record
  // alone does not tell it from a single picture; the line does.
  clipSound: (provider: string): Leaving => ({
    line: `The clip’s sound → ${provider}`,
    departure: { what: "references", count: 1, provider },
  }),
  portraits: (names: string, provider: string): Leaving => ({
    line: `Verified portrait asset ids for ${names} → ${provider} (ids, not photos)`,
    departure: { what: "portrait_ids", names, provider },
  }),
};

/* Why a take may not go */

export type TakeReason =
  | {
      /**
       * These codes need no further data. "reference_path" is shared by three entries of BLOCKS
       * (revoicing, referencePath and filming), so only the sentence tells those apart.
       */
      code:
        | "pick_model"
        | "open_project"
        | "write_line"
        | "describe_shot"
        | "pick_voice"
        | "reference_path"
        | "frames_or_references";
    }
  | { code: "unreadable_cast" | "unreadable_ledger"; files: string[] }
  | { code: "connect"; provider: string }
  | { code: "no_price" | "audio_not_taken" | "frames_only"; model: string }
  | { code: "too_many_references"; model: string; max: number }
  | { code: "frame_not_taken"; model: string; role: FrameRole }
  | { code: "declared_person"; count: number }
  | { code: "real_person"; names: string }
  | { code: "likeness_unanswered"; paths: string[] }
  | { code: "over_budget"; spent: number; budget: number; estimate: number };

/**
 * `blocked` is the finished sentence, `reason` the same refusal as a code with its raw values.
 */
export interface TakeBlock {
  blocked: string;
  reason: TakeReason;
}

/**
 * The locale is fixed, so the machine's own settings don't change the text. Without grouping
 * 1234.5 reads 1234.50, with no comma.
 */
const dollars = new Intl.NumberFormat("en-US", {
  minimumFractionDigits: 2,
  maximumFractionDigits: 2,
  useGrouping: false,
});
/**
 * Rounds to the nearest cent, which can show less than the amount: 0.013 becomes $0.01.
 */
const inDollars = (amount: number): string => `$${dollars.format(amount)}`;

const block = (blocked: string, reason: TakeReason): TakeBlock => ({ blocked, reason });

/** The sentence and the reason of every refusal, in the order in which they are looked for. */
export const BLOCKS = {
  pickModel: block("Pick a model.", { code: "pick_model" }),
  openProject: block("Open a project first.", { code: "open_project" }),
  // The reason keeps the caller's array itself, not a copy, so a later change to that array would
  // show in the reason as well.
  unreadableCast: (files: string[]) =>
    block(
      `${files.join(", ")} cannot be read: it may protect a real person's face, so no reference image is sent until it is repaired.`,
      { code: "unreadable_cast", files },
    ),
  unreadableLedger: (files: string[]) =>
    block(
      `${files.join(", ")} cannot be read: it may hold spend, so the budget cannot be checked until it is repaired.`,
      { code: "unreadable_ledger", files },
    ),
  connect: (provider: string) => block(`Connect ${provider} first.`, { code: "connect", provider }),
  writeLine: block("Write the line to speak.", { code: "write_line" }),
  describeShot: block("Describe the shot.", { code: "describe_shot" }),
  noPrice: (model: string) =>
    block(`${model} publishes no readable price. Mivo does not spend without an estimate.`, {
      code: "no_price",
      model,
    }),
  pickVoice: block("Pick a voice.", { code: "pick_voice" }),
  revoicing: block("Re-voicing needs one clip and the desk’s audio extractor.", {
    code: "reference_path",
  }),
  referencePath: block("A reference path is not a plain project path.", { code: "reference_path" }),
  tooManyReferences: (model: string, max: number) =>
    block(`${model} takes at most ${max} reference images.`, {
      code: "too_many_references",
      model,
      max,
    }),
  filming: block("Filming a show’s shot needs its chosen picture as the first frame.", {
    code: "reference_path",
  }),
  audioNotTaken: (model: string) =>
    block(`${model} does not take a recording to speak.`, { code: "audio_not_taken", model }),
  // replace with a string swaps the first underscore only, which is enough for both roles:
  // "first_frame" becomes "first frame".
  frameNotTaken: (model: string, role: FrameRole) =>
    block(`${model} does not take a ${role.replace("_", " ")}.`, {
      code: "frame_not_taken",
      model,
      role,
    }),
  framesOnly: (model: string) =>
    block(`${model} takes endpoint frames, not loose references. Set the image as first frame.`, {
      code: "frames_only",
      model,
    }),
  framesOrReferences: block("Use either endpoint frames or references, not both.", {
    code: "frames_or_references",
  }),
  // Noun and verb both turn plural above 1, so they agree for any count from 1 up.
  declaredPerson: (count: number) =>
    block(
      `${counted(count, "reference image")} declared a real person's photo: ${count > 1 ? "they stay" : "it stays"} on this machine, for every model.`,
      { code: "declared_person", count },
    ),
  realPerson: (names: string) =>
    block(
      `${names}: a real person's photos stay on this machine. Use Seedance 2.5 direct, which films them from their verified portrait assets.`,
      { code: "real_person", names },
    ),
  // The paths go into the reason alone; the sentence gives their number, or "this reference image"
  // for a single one.
  likenessUnanswered: (paths: string[]) =>
    block(
      `Answer “Is this a real person?” for ${paths.length > 1 ? `${paths.length} reference images` : "this reference image"} first: it is not sent until you do.`,
      { code: "likeness_unanswered", paths },
    ),
  // Spending exactly the budget is not yet over it: 10 of 10 gives the second sentence. There the
  // estimate is rounded up to the cent, so the "up to" holds, while the reason keeps the unrounded
  // number.
  overBudget: (spent: number, budget: number, estimate: number) =>
    block(
      spent > budget
        ? `Over the project budget: ${inDollars(spent)} of ${inDollars(budget)} used. Raise it on the Channel page.`
        : `This take (up to ${inDollars(upToCents(estimate))}) would pass the ${inDollars(budget)} budget: ${inDollars(spent)} spent so far. Raise it on the Channel page.`,
      { code: "over_budget", spent, budget, estimate },
    ),
};

/**
 * Partial makes `blocked` and `reason` optional one by one, so the type does not force them to
 * come together, as block() does.
 */
export interface TakeEstimate extends Partial<TakeBlock> {
  /** Null: the model is unknown or publishes no readable price. */
  usd: number | null;
  /**
   * Required even where `facts` is missing, so it needs a text for an unknown model too.
   */
  detail: string;
  /** Only of a model that the catalog holds. */
  facts?: TakeFacts;
  leaves: string[];
  departures: Departure[];
}
