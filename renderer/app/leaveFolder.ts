import { useCallback } from "react";
import { useAttempt } from "./attempt.ts";
import { finishChanges } from "./changeLine.ts";
import { useStore } from "./store.tsx";

/** The way out of the open folder, back to the window without a show. */
export function useLeaveFolder(): {
  /** What is given runs once the folder is closed, and not when that fails. */
  leave: (closed?: () => void) => Promise<void>;
  busy: boolean;
} {
  const { setProject } = useStore();
  const { attempt, busy } = useAttempt();
  const leave = useCallback(
    (closed?: () => void) =>
      attempt(async () => {
        if (!(await finishChanges())) return;
        await mivo.closeProject();
        closed?.();
        setProject(null);
      }),
    [attempt, setProject],
  );
  return { leave, busy };
}
