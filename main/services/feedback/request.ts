import { createHash } from "node:crypto";
import * as v from "valibot";
import {
  FEEDBACK_FROM,
  FEEDBACK_KINDS,
  FEEDBACK_ROOMS,
  type FeedbackDraft,
  type FeedbackRoom,
  type FeedbackState,
} from "../../../shared/feedback.ts";
import { closed, fits, hex, ifGiven, matching, pick, type RulesOf } from "../../../shared/rules.ts";
import { feedbackText } from "./text.ts";

/** A note as it is sent to the maker, and the secret by which its sender owns it. */

export interface FeedbackRequest extends Pick<FeedbackDraft, "kind" | "text" | "from"> {
  id: string;
  /** All that the service ever learns of the secret without being asked about the note. */
  secretHash: string;
  language: FeedbackState["language"];
  version: string;
  /** Only when the creator attached them. */
  details?: FeedbackState["mac"] & { room: FeedbackRoom };
}

/** Digits and capitals without those that are taken for others. */
const CROCKFORD = "0123456789ABCDEFGHJKMNPQRSTVWXYZ";
const ID_LENGTH = 26;
export const FEEDBACK_ID = new RegExp(`^[${CROCKFORD}]{${ID_LENGTH}}$`);

type Random = (bytes: number) => Uint8Array;

export const newFeedbackId = (random: Random): string =>
  Array.from(random(ID_LENGTH), (byte) => CROCKFORD.charAt(byte & 31)).join("");

/** By which the creator and the maker name a note. */
export const feedbackReference = (id: string): string => `${id.slice(0, 5)}-${id.slice(5, 10)}`;

const SECRET = /^[\w-]{43}$/;

export const newSecret = (random: Random): string => Buffer.from(random(32)).toString("base64url");

export const hashOfSecret = (text: string): string =>
  createHash("sha256").update(Buffer.from(text, "base64url")).digest("hex");

export const isSecretOf = ({ secretHash }: FeedbackRequest, text: unknown): text is string =>
  typeof text === "string" && SECRET.test(text) && hashOfSecret(text) === secretHash;

const version = matching(/^\d{1,3}(\.\d{1,3}){2}(-[0-9A-Za-z.]{1,20})?$/);
export const isVersion = (value: unknown): value is string => fits(version, value);

const request = closed({
  id: matching(FEEDBACK_ID),
  secretHash: hex(64),
  kind: pick(FEEDBACK_KINDS),
  text: v.pipe(
    v.string(),
    v.check((text) => text === feedbackText(text)),
  ),
  language: pick(["en", "fr"]),
  version,
  from: pick(FEEDBACK_FROM),
  details: ifGiven(
    closed({
      macos: matching(/^\d{1,3}(\.\d{1,3}){0,2}$/),
      chip: pick(["arm64", "x64"]),
      room: pick(FEEDBACK_ROOMS),
    }),
  ),
} satisfies RulesOf<FeedbackRequest>);

export const isFeedbackRequest = (value: unknown): value is FeedbackRequest => fits(request, value);
