import { useCallback, useEffect } from "react";
import { FINISH_CHANGES } from "../../shared/bridge.ts";
import { bridgeErrorText } from "../ui/wording/refusals.ts";
import { finishChanges } from "./changeLine.ts";
import { keepNow } from "./keptStore.ts";
import { useToast } from "./store.tsx";

/** Saves the creator's words before the page goes. False where some would be lost, which they are told. */
export function useFinish(): () => Promise<boolean> {
  const toast = useToast();
  return useCallback(async () => {
    const [isFinished, failure] = await Promise.all([finishChanges(), keepNow()]);
    if (failure !== undefined) toast(bridgeErrorText(failure), "error");
    return isFinished && failure === undefined;
  }, [toast]);
}

/** Lets main wait for the creator's words before the window goes. */
export function useFinishForMain(): void {
  const finish = useFinish();
  useEffect(() => void Object.assign(globalThis, { [FINISH_CHANGES]: finish }), [finish]);
}
