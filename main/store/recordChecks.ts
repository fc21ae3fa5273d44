/*
 * Decides whether parsed JSON can be used as a take, character, draft or journal entry. Small
 * tests of single values are combined into one check per kind, which answers the first fault in
 * words or null. `passes` and `isJournalEntry` turn that answer into a type guard, so the wording
 * and the decision cannot drift apart.
 */
import {
  DRAFT_STATUSES,
  type JournalEntry,
  TASK_LIST,
  type TakeStatus,
} from "../../shared/records.ts";
import { isRecord } from "../../shared/values.ts";

/** What a stored record must hold to be read at all: the first fault in words, or null. */

const TAKE_STATUSES: readonly TakeStatus[] = [
  "submitting",
  "running",
  "succeeded",
  "failed",
  "uncertain",
];

export type Check = (record: Record<string, unknown>) => string | null;

/**
 * Zero is an amount; negative numbers, NaN, infinity and a number written as text such as "3" are
 * not.
 */
const isAmount = (value: unknown): boolean =>
  typeof value === "number" && Number.isFinite(value) && value >= 0;
/**
 * Whole numbers from 1 on: 0, 1.5 and "2" all fail.
 */
const isEpisode = (value: unknown): boolean => Number.isInteger(value) && Number(value) >= 1;
export const isText = (value: unknown): boolean => typeof value === "string";
const isTexts = (value: unknown): boolean => Array.isArray(value) && value.every(isText);
const isOneOf = (names: readonly string[], value: unknown): boolean =>
  typeof value === "string" && names.includes(value);
/**
 * A list of lists of objects. Empty lists pass at both levels, so `[]` and `[[]]` are fine.
 */
const isShots = (value: unknown): boolean =>
  Array.isArray(value) && value.every((shots) => Array.isArray(shots) && shots.every(isRecord));
/**
 * Only undefined counts as missing. A null in the file goes to the test, so `costUsd: null` is a
 * fault while a record without `costUsd` passes.
 */
const missingOr = (test: (value: unknown) => boolean, value: unknown): boolean =>
  value === undefined || test(value);

export const takeProblem: Check = ({ status, estimateUsd, costUsd }) => {
  if (!isOneOf(TAKE_STATUSES, status)) {
    // `JSON.stringify` gives no text for undefined, so a missing status is shown as null.
    return `its status (${JSON.stringify(status ?? null)}) is not one Mivo knows`;
  }
  if (!isAmount(estimateUsd)) return "its estimate is not an amount";
  return missingOr(isAmount, costUsd) ? null : "its cost is not an amount";
};

export const characterProblem: Check = ({ images, assets }) => {
  if (!isTexts(images)) return "its images are not a list of paths";
  // `assets` may be missing, or an object whose members are each a list of texts; an empty object
  // passes, null does not.
  const listed =
    assets === undefined ||
    (isRecord(assets) && Object.values(assets).every((ids) => missingOr(isTexts, ids)));
  return listed ? null : "its portrait assets are not a list per provider";
};

/**
 * Takes any value, since an entry has not been shown to be an object yet. Only the task is
 * required.
 */
export const journalProblem = (entry: unknown): string | null => {
  if (!isRecord(entry)) return "not a journal entry";
  if (!isText(entry.task)) return "not a journal entry (it names no task)";
  if (!missingOr(isText, entry.runId)) return "its run id is not text";
  if (!missingOr(isAmount, entry.costUsd)) return "its cost is not an amount";
  return missingOr(isAmount, entry.estimateUsd) ? null : "its estimate is not an amount";
};

export const draftProblem: Check = (draft) => {
  if (!isOneOf(TASK_LIST, draft.task)) return "its task is not one Mivo runs";
  if (!isOneOf(DRAFT_STATUSES, draft.status)) return "its state is not one Mivo knows";
  if (!isText(draft.text)) return "its text is not text";
  if (!missingOr(isText, draft.productionId)) return "its production is not an id";
  if (!missingOr(isEpisode, draft.episode)) return "its episode is not a number";
  if (!missingOr(isShots, draft.read)) return "the shots that it was written over are not lists";
  if (!missingOr(isAmount, draft.costUsd)) return "its cost is not an amount";
  // The start is required because waiting drafts are sorted by it.
  return isText(draft.startedAt) ? null : "it has no start";
};

/** A record that passed its check is read as its type: older desks and people's edits may have left out the rest. */
export const passes = <T>(
  check: Check,
  record: Record<string, unknown>,
): record is Record<string, unknown> & T => check(record) === null;

/** For records whose reading asks for nothing but an object. */
export const anyRecord: Check = () => null;

export const isJournalEntry = (entry: unknown): entry is JournalEntry =>
  journalProblem(entry) === null;
