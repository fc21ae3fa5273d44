import type { FeedbackRoom } from "../../shared/feedback.ts";

/** Whatever code looks for in the page by a mark: `<footer {...marked("reel")}>`, then `byMark("reel")`. */

type Mark =
  /** Has the focus first when its dialog opens. */
  | "autofocus"
  /** Has the focus in place of a press in it that is gone. */
  | "keeps-focus"
  /** A popover: it hears Escape and Tab before the dialog below it. */
  | "floating"
  /** A press that the creator has to reach, and what belongs around it: no toast lies on either. */
  | "decision"
  | "decision-area"
  /** A press that may cost something. */
  | "paid"
  /** No toast lies on it, though nothing is decided there. */
  | "toast-avoid"
  /** What an open dialog lies on. */
  | "dialog-scrim"
  /** They lie over everything, also over an open dialog. */
  | "toasts"
  /** What scrolls of a step, and what its pictures are fitted to. */
  | "stage"
  /** A picture of the board or of what it is drawn from, by the key of its slot. */
  | "picture"
  /** Where lines are made anew: on the board the reads, of the shot in hand or of all, and in the film step its next take. */
  | "read"
  /** The thumbnails along the foot of the film step. */
  | "reel"
  /** What the watch found, in the cut's inspector. */
  | "watch"
  | "show-shell"
  /** What chooses a character's voice, by the character's id. */
  | "voice"
  /** A provider's row in the settings, which may open there. */
  | "account"
  /** Has the focus back when the counts sheet closes. */
  | "counts-show"
  /** The part of the window that the creator is in, by name. */
  | "room";

/** The attribute that a mark is. */
export const markName = (mark: Mark): string => `data-${mark}`;

export const marked = (mark: Mark, value = "") => ({ [markName(mark)]: value });

export const byMark = (mark: Mark, value?: string): string =>
  value === undefined ? `[${markName(mark)}]` : `[${markName(mark)}="${value}"]`;

/** The ones in front first: a sheet lies over a step, and a step takes the place of the show page. */
const ROOMS = ["settings", "script", "board", "film", "cut", "show", "welcome"] as const;

export type MarkedRoom = (typeof ROOMS)[number];

export const inRoom = (room: MarkedRoom) => marked("room", room);

export const currentRoom = (page: ParentNode = document): FeedbackRoom =>
  ROOMS.find((room) => page.querySelector(byMark("room", room))) ?? "other";
