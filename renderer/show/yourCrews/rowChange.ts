import { useState } from "react";
import type { OwnCrewResult } from "../../../shared/crews/ownAsks.ts";
import { useToast } from "../../app/store.tsx";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { refreshOwnCrews } from "../state/ownCrews.ts";

/** Has main do something with one crew of the list. What it does not do is said under the crew's row. */
export function useRowChange(id: string) {
  const toast = useToast();
  const [busy, setBusy] = useState(false);
  const [problem, setProblem] = useState("");

  /** Null where main did not do it. */
  async function run<Done extends object>(
    call: () => Promise<OwnCrewResult<Done>>,
  ): Promise<Done | null> {
    setBusy(true);
    setProblem("");
    try {
      const answer = await call();
      // Also after a refusal: the crew may have been changed or deleted elsewhere.
      const listed = await refreshOwnCrews();
      if (answer.ok) return answer;
      if (listed.some((entry) => entry.id === id)) setProblem(answer.message);
      else toast(answer.message, "caution");
    } catch (error) {
      setProblem(bridgeErrorText(error));
    } finally {
      setBusy(false);
    }
    return null;
  }
  return { run, busy, problem };
}
