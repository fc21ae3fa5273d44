import { useEffect } from "react";
import { FINISH_CHANGES } from "../../shared/bridge.ts";
import { bridgeErrorText } from "../ui/wording/refusals.ts";
import { finishChanges } from "./changeLine.ts";
import { keepNow } from "./keptStore.ts";
import { useToast } from "./store.tsx";

/** Lets main wait for the creator's words before the window goes. False where some would be lost, which they are told. */
export function useFinish(): void {
  const toast = useToast();
  useEffect(() => {
    const finish = async (): Promise<boolean> => {
      const [isFinished, failure] = await Promise.all([finishChanges(), keepNow()]);
      if (failure !== undefined) toast(bridgeErrorText(failure), "error");
      return isFinished && failure === undefined;
    };
    Object.assign(globalThis, { [FINISH_CHANGES]: finish });
  }, [toast]);
}
