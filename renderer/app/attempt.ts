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

/** For a control that goes back to what it showed: a failure is told in a toast, and still rejects. */
export function useToldFailure(): <T>(doing: Promise<T>) => Promise<T> {
  const toast = useToast();
  return useCallback(
    async (doing) => {
      try {
        return await doing;
      } catch (error) {
        toast(bridgeErrorText(error), "error");
        throw error;
      }
    },
    [toast],
  );
}
