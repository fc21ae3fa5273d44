import type { WindowIntent } from "./intents.ts";

/** The answer of a press that main may refuse. The message is in the creator's words. */
export type HandlerResult<Done extends object> =
  ({ ok: true } & Done) | { ok: false; code: string; message: string };

/** A writer run that landed, with its Undo. */
export interface LandedRun {
  runId: string;
  inverse: WindowIntent | null;
}
