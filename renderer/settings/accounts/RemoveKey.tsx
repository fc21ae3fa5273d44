/*
 * Draws a quiet press that has main remove one account's key, then puts the list main answers with
 * into the store, so the accounts redraw without a second read.
 */
import type { ReactNode } from "react";
import type { ProviderId } from "../../../shared/records.ts";
import { useAttempt } from "../../app/attempt.ts";
import { useStore } from "../../app/store.tsx";
import { Press } from "../../ui/Press.tsx";

/** Takes an account's key from this Mac. */
export function RemoveKey({ id, children }: { id: ProviderId; children: ReactNode }) {
  const { setProviders } = useStore();
  const { attempt, busy } = useAttempt();
  return (
    <Press
      look="quiet"
      busy={busy}
      onClick={() => attempt(async () => setProviders(await mivo.removeKey(id)))}
    >
      {children}
    </Press>
  );
}
