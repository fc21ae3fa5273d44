import type { FeedbackFrom, FeedbackKind, FeedbackRoom } from "../../shared/feedback.ts";
import type { ProviderId } from "../../shared/records.ts";
import { currentRoom } from "./marks.ts";
import { createModuleStore } from "./moduleStore.ts";

/** The one sheet that lies over the window's screens. Any of them may ask for one, as may a menu or a toast. */

export interface FeedbackOpening {
  from: FeedbackFrom;
  room: FeedbackRoom;
  /** The kind of note to begin with. */
  start?: FeedbackKind;
  /** Opens on the notes that were sent. */
  notes?: boolean;
}

export type OpenSheet =
  | {
      kind: "connect";
      /** What waited for OpenRouter. It never runs when the creator cancels. */
      whenConnected?: () => void;
    }
  | { kind: "settings"; at?: ProviderId }
  | ({ kind: "feedback" } & FeedbackOpening);

const sheet = createModuleStore<OpenSheet | null>(null);

export const useSheet = sheet.use;
/** In place of the one that is open. */
export const openSheet = sheet.set;
export const closeSheet = (): void => sheet.set(null);

export const openConnectSheet = (whenConnected?: () => void): void =>
  openSheet({ kind: "connect", ...(whenConnected && { whenConnected }) });

export const openSettings = (at?: ProviderId): void =>
  openSheet({ kind: "settings", ...(at && { at }) });

export const openFeedback = (opening: Omit<FeedbackOpening, "room"> = { from: "menu" }): void =>
  openSheet({ kind: "feedback", room: currentRoom(), ...opening });

/** The menu's own, beside presses that open the settings. */
export const SETTINGS_SHORTCUT = "⌘,";

/** Asks the window for the settings at an account. */
export const SETTINGS_EVENT = "mivo:settings";

type SettingsRequest = CustomEvent<{ account?: ProviderId }>;

declare global {
  interface WindowEventMap {
    [SETTINGS_EVENT]: SettingsRequest;
  }
}

export function requestSettings(account: ProviderId): void {
  const request: SettingsRequest = new CustomEvent(SETTINGS_EVENT, { detail: { account } });
  dispatchEvent(request);
}
