/** The creator's notes to the maker, as the window shows them. */

export const FEEDBACK_KINDS = ["broke", "confusing", "idea", "other"] as const;
export type FeedbackKind = (typeof FEEDBACK_KINDS)[number];

/** Where a note was started. */
export const FEEDBACK_FROM = [
  "menu",
  "settings",
  "error",
  "export",
  "cancel",
  "bar",
  "failure",
] as const;
export type FeedbackFrom = (typeof FEEDBACK_FROM)[number];

/** The part of the window that a note was written in. */
export const FEEDBACK_ROOMS = [
  "welcome",
  "show",
  "script",
  "board",
  "film",
  "cut",
  "settings",
  "other",
] as const;
export type FeedbackRoom = (typeof FEEDBACK_ROOMS)[number];

/** In characters: one outside the basic plane counts once. */
export const FEEDBACK_TEXT_MAX = 4000;

/** The service's word on a note. */
export const FEEDBACK_STATUSES = ["received", "read", "answered", "closed"] as const;
type FeedbackStatus = (typeof FEEDBACK_STATUSES)[number];

/** Why nobody knows yet that a note arrived. Only a refused one is not sent again by itself. */
export type FeedbackProblem = "offline" | "busy" | "closed" | "refused";

export interface FeedbackDraft {
  kind: FeedbackKind;
  text: string;
  from: FeedbackFrom;
  room: FeedbackRoom;
  /** Whether this Mac's details go with it. */
  details: boolean;
}

export interface FeedbackNote {
  id: string;
  /** By which the creator and the maker name it. */
  reference: string;
  kind: FeedbackKind;
  text: string;
  at: string;
  delivery: "sending" | "sent" | "unconfirmed";
  problem?: FeedbackProblem;
  status?: FeedbackStatus;
  reply?: { text: string; at: string };
  /** The version that fixes what it is about. */
  fixedIn?: string;
  /** Its answer or its fix has not been seen. */
  unseen: boolean;
  /** The service no longer has it. */
  gone?: true;
}

export interface FeedbackState {
  /** The newest first. */
  notes: FeedbackNote[];
  mac: { macos: string; chip: "arm64" | "x64" };
  version: string;
  language: "en" | "fr";
  /** How many notes are unseen. */
  unseen: number;
  /** The notes that this version fixes, and the creator was not told of. */
  fixedHere: string[];
}

/** What became of a note: none once it is removed. */
export interface FeedbackAnswer<Note = FeedbackNote> {
  state: FeedbackState;
  note: Note;
}
