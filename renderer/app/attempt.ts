import { useCallback, useState } from "react";
import { bridgeErrorText } from "../ui/wording/refusals.ts";
import { useToast } from "./store.tsx";

/** For presses that ask main. A failure is told in a toast, and the screen stays as it was. */
export function useAttempt(): {
  attempt: (action: () => Promise<void>) => Promise<void>;
  /** Until the answer is there. */
  busy: boolean;
} {
  const toast = useToast();
  const [busy, setBusy] = useState(false);
  const attempt = useCallback(
    async (action: () => Promise<void>) => {
      setBusy(true);
      try {
        await action();
      } catch (error) {
        toast(bridgeErrorText(error), "error");
      } finally {
        setBusy(false);
      }
    },
    [toast],
  );
  return { attempt, busy };
}
