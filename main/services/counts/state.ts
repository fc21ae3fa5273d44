import { STATS_OUTCOMES, type StatsOutcome } from "../../../shared/counts.ts";
import { isRecord } from "../../../shared/values.ts";
import { readJson } from "../../store/recordFiles.ts";
import { NO_CONSENT, readConsent, type StatsConsent } from "./consent.ts";
import { isDay, isMonth } from "./months.ts";

/** What the usage counts remember between two starts. */

export interface StatsState {
  v: 1;
  /** The days on which the desk was used, in their order. */
  days: readonly string[];
  /** The latest moment that the counts' clock has seen. */
  lastSeenAt?: string;
  /** How often the desk was started. */
  sessions: number;
  /** The earliest month in which a take was kept, as far as any folder ever showed. */
  firstKept?: string;
  consent: StatsConsent;
  /** The months that were built, or tried. */
  built: readonly string[];
}

export const FRESH: StatsState = { v: 1, days: [], sessions: 0, consent: NO_CONSENT, built: [] };

const DAYS_MAX = 400;
const BUILT_MAX = 36;

const ASK_AFTER_DAYS = 7;
const ASK_AFTER_SESSIONS = 2;

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

const isMoment = (value: unknown): value is string =>
  typeof value === "string" &&
  /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/.test(value) &&
  !Number.isNaN(Date.parse(value));

/** What does not read counts as not there, each member by itself. */
export function readState(file: string): StatsState {
  const value = readJson(file);
  if (!isRecord(value)) return FRESH;
  const { lastSeenAt, sessions, firstKept } = value;
  const isCount = typeof sessions === "number" && Number.isSafeInteger(sessions) && sessions > 0;
  return {
    v: 1,
    days: [...new Set(listOf(value.days).filter(isDay))].sort().slice(-DAYS_MAX),
    ...(isMoment(lastSeenAt) && { lastSeenAt }),
    sessions: isCount ? sessions : 0,
    ...(isMonth(firstKept) && { firstKept }),
    consent: readConsent(value.consent),
    built: listOf(value.built).filter(isMonth).slice(-BUILT_MAX),
  };
}

/** A clock that was turned back adds no day. */
export const withDay = (days: readonly string[], day: string): readonly string[] =>
  day > (days.at(-1) ?? "") ? [...days, day].slice(-DAYS_MAX) : days;

export const withBuilt = (built: readonly string[], months: readonly string[]): string[] =>
  [...built.filter((month) => !months.includes(month)), ...months].slice(-BUILT_MAX);

/** Whether it is time to ask for consent: whoever has just begun is not asked. */
export const shouldAsk = ({ consent, days, sessions }: StatsState, ready: boolean): boolean =>
  ready && !consent.answered && days.length >= ASK_AFTER_DAYS && sessions >= ASK_AFTER_SESSIONS;

/* Receipts */

/** What became of a month that left, or was tried. */
export interface StatsReceipt {
  /** Of its message. */
  uuid: string;
  month: string;
  installId: string;
  /** The exact bytes. */
  body: string;
  firstAt: string;
  lastAt: string;
  outcome: StatsOutcome;
}

export const RECEIPTS_KEPT = 24;

const isReceipt = (value: unknown): value is StatsReceipt =>
  isRecord(value) &&
  [value.uuid, value.installId, value.body, value.firstAt, value.lastAt].every(
    (member) => typeof member === "string",
  ) &&
  isMonth(value.month) &&
  STATS_OUTCOMES.some((outcome) => outcome === value.outcome);

export const readReceipts = (file: string): StatsReceipt[] =>
  listOf(readJson(file)).filter(isReceipt).slice(-RECEIPTS_KEPT);
