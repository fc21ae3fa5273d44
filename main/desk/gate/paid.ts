import { tm } from "../../strings/lookup.ts";
import type { Handle } from "./gate.ts";

/** What a call that spends money has to know of the updater. */
export interface UpdateWatch {
  /** False from the moment at which an installation begins to end the desk. */
  acceptsPaidWork(): boolean;
  state(): { readonly downloaded: string | null };
}

/** Answers the calls that spend money. */
export const createHandlePaid =
  (handle: Handle, updates: UpdateWatch): Handle =>
  (channel, answer) =>
    handle(channel, (...args) => {
      if (updates.acceptsPaidWork()) return answer(...args);
      const version = updates.state().downloaded ?? "";
      throw new Error(tm("errors.updateInstalling", { version }));
    });
