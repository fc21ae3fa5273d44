/*
 * Connects the update channels to the updater; automatic updates go on for a literal true alone,
 * and any other value switches them off.
 */
import { CHANNELS } from "../../../shared/bridge.ts";
import type { Updates } from "../../services/updates/updater.ts";
import type { Handle } from "../gate/gate.ts";

/** The window's calls about new versions. */
export function answerUpdates(handle: Handle, updates: Updates): void {
  handle(CHANNELS.updateState, updates.state);
  handle(CHANNELS.checkForUpdates, updates.check);
  handle(CHANNELS.setAutoUpdates, (on) => updates.setAuto(on === true));
  handle(CHANNELS.installUpdate, updates.install);
}
