import { linkSync, readFileSync } from "node:fs";
import { join } from "node:path";
import {
  FEEDBACK_STATUSES,
  type FeedbackNote,
  type FeedbackProblem,
} from "../../../shared/feedback.ts";
import { isRecord } from "../../../shared/values.ts";
import { isMissing } from "../../store/recordFiles.ts";
import { compareVersions } from "../versions.ts";
import { writeJson } from "../writeJson.ts";
import {
  type FeedbackRequest,
  feedbackReference,
  isFeedbackRequest,
  isSecretOf,
  isVersion,
} from "./request.ts";
import { feedbackText } from "./text.ts";

/** The creator's notes to the maker, in `feedback.json` of the profile. */

const FEEDBACK_REPLY_MAX = 2000;
const FEEDBACK_KEEP_DAYS = 365;
const DAY = 86_400_000;
const SEEN_MAX = 200;
/** Waits stop growing long before it. */
export const FAILURES_MAX = 10;

/** What the service says of a note. */
export type FeedbackView = Pick<FeedbackNote, "reply" | "fixedIn"> &
  Required<Pick<FeedbackNote, "status">>;

export interface KeptFeedbackNote {
  request: FeedbackRequest;
  /** Leaves this Mac only to ask for this one note, or to delete it. */
  secret: string;
  at: number;
  delivery: FeedbackNote["delivery"];
  problem?: FeedbackProblem | undefined;
  status?: FeedbackView["status"];
  reply?: FeedbackView["reply"] | undefined;
  fixedIn?: string;
  /** The news that the creator saw last. */
  seen?: string;
  /** When it is next to be sent or asked about. */
  nextAt?: number;
  /** Tries or questions in a row that failed. */
  failures: number;
  gone?: true;
  /** The creator knows that this version fixes it. */
  fixedHereTold?: true;
  triedAt?: number;
  askedAt?: number;
}

/* Reading */

const isTime = (value: unknown): value is number =>
  typeof value === "number" && !Number.isNaN(new Date(value).getTime());

function readReply(value: unknown): FeedbackView["reply"] | null {
  if (!isRecord(value)) return null;
  const { at } = value;
  const text = feedbackText(value.text, FEEDBACK_REPLY_MAX);
  return text !== null && typeof at === "string" && !Number.isNaN(Date.parse(at))
    ? { text, at }
    : null;
}

/** Null for an answer that is none about this note. */
export function readView(value: unknown, id: string): FeedbackView | null {
  if (!isRecord(value) || value.id !== id) return null;
  const { fixedIn } = value;
  const status = FEEDBACK_STATUSES.find((one) => one === value.status);
  const reply = value.reply === undefined ? undefined : readReply(value.reply);
  if (!status || reply === null || (fixedIn !== undefined && !isVersion(fixedIn))) return null;
  return { status, ...(reply && { reply }), ...(fixedIn !== undefined && { fixedIn }) };
}

const KEPT_PROBLEMS = ["busy", "closed", "refused"] as const;

/** Null for a record that is no note. One that was on its way when the desk ended may have arrived or not. */
function readKept(value: unknown): KeptFeedbackNote | null {
  if (!isRecord(value)) return null;
  const { request, secret, at, seen, nextAt, failures } = value;
  if (!isFeedbackRequest(request) || !isSecretOf(request, secret) || !isTime(at)) return null;
  const problem = KEPT_PROBLEMS.find((one) => one === value.problem) ?? "offline";
  const hasFailures = typeof failures === "number" && Number.isInteger(failures) && failures >= 0;
  return {
    request,
    secret,
    at,
    ...(value.delivery === "sent" ? { delivery: "sent" } : { delivery: "unconfirmed", problem }),
    ...readView({ ...value, id: request.id }, request.id),
    ...(typeof seen === "string" && seen.length <= SEEN_MAX && { seen }),
    ...(isTime(nextAt) && { nextAt }),
    failures: hasFailures ? Math.min(failures, FAILURES_MAX) : 0,
    ...(value.gone === true && { gone: true }),
    ...(value.fixedHereTold === true && { fixedHereTold: true }),
  };
}

/* What the creator is told */

/** Names the answer and the fix of a note; empty where there is neither. */
export const news = ({ reply, fixedIn }: KeptFeedbackNote): string =>
  reply || fixedIn !== undefined ? `${reply?.at ?? ""}|${fixedIn ?? ""}` : "";

const isUnseen = (note: KeptFeedbackNote): boolean => news(note) !== "" && news(note) !== note.seen;

/** Whether this version fixes it, and the creator does not know yet. */
export const fixedHere = ({ fixedIn, fixedHereTold }: KeptFeedbackNote, version: string): boolean =>
  fixedIn !== undefined && !fixedHereTold && compareVersions(version, fixedIn) >= 0;

export function viewOf(note: KeptFeedbackNote): FeedbackNote {
  const { request, at, delivery, problem, status, reply, fixedIn, gone } = note;
  const { id, kind, text } = request;
  return {
    id,
    reference: feedbackReference(id),
    kind,
    text,
    at: new Date(at).toISOString(),
    delivery,
    ...(problem && { problem }),
    ...(status && { status }),
    ...(reply && { reply }),
    ...(fixedIn !== undefined && { fixedIn }),
    unseen: isUnseen(note),
    ...(gone && { gone }),
  };
}

/* Keeping */

export interface Notes {
  /** In the order in which they were made. */
  all(): readonly KeptFeedbackNote[];
  get(id: string): KeptFeedbackNote | undefined;
  /** False: the note could not be saved, and is not kept. */
  add(note: KeptFeedbackNote): boolean;
  /** Holds at once, and on the disk with the next saving. */
  change(id: string, fields: Partial<KeptFeedbackNote>): void;
  save(): boolean;
  remove(id: string): void;
  /** Drops the notes that the service does not keep any longer either. */
  prune(): void;
}

export function createNotes(profile: string, now: () => number): Notes {
  const file = join(profile, "feedback.json");
  /** False while the file may hold notes that can't be read now. */
  let mayWrite = true;
  const notes = new Map<string, KeptFeedbackNote>();

  const save = (): boolean =>
    mayWrite && writeJson(file, { version: 1, notes: [...notes.values()] });

  function load(): void {
    let text: string;
    try {
      text = readFileSync(file, "utf8");
    } catch (error) {
      mayWrite = isMissing(error);
      return;
    }
    const listed = notesIn(text);
    const kept = (listed ?? []).flatMap((value) => readKept(value) ?? []);
    for (const note of kept) notes.set(note.request.id, note);
    if (kept.length !== listed?.length) repair();
  }

  /** The damaged file gets a second name, and keeps its own until the notes that can be read are written. */
  function repair(): void {
    try {
      linkSync(file, join(profile, `feedback.unreadable-${now()}.json`));
      save();
    } catch {
      mayWrite = false;
    }
  }

  function prune(): void {
    const old = [...notes.values()].filter(({ at }) => at <= now() - FEEDBACK_KEEP_DAYS * DAY);
    for (const { request } of old) notes.delete(request.id);
    if (old.length > 0) save();
  }

  load();
  prune();

  return {
    all: () => [...notes.values()],
    get: (id) => notes.get(id),
    add(note) {
      const { id } = note.request;
      notes.set(id, note);
      if (save()) return true;
      notes.delete(id);
      return false;
    },
    change(id, fields) {
      const note = notes.get(id);
      if (note) notes.set(id, { ...note, ...fields });
    },
    save,
    remove(id) {
      notes.delete(id);
      save();
    },
    prune,
  };
}

/** Undefined for a text that lists none. */
function notesIn(text: string): unknown[] | undefined {
  try {
    const value: unknown = JSON.parse(text);
    return isRecord(value) && Array.isArray(value.notes) ? value.notes : undefined;
  } catch {
    return undefined;
  }
}
