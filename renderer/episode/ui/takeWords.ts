import type { Take } from "../../../shared/records.ts";
import { takePhase } from "../../../shared/takes/phase.ts";
import { translate } from "../../app/words.ts";

/** Where a take on its way stands; nothing for any other. */
export function phaseWord(take: Take, now: number): string | undefined {
  const phase = takePhase(take, now);
  return phase ? translate(`common:phase.${phase.code}`) : undefined;
}

/** Since when a take has been made; nothing for one that nobody checks. */
export const madeSince = (take: Take, now: number): string | undefined =>
  takePhase(take, now)?.code === "paused"
    ? undefined
    : (take.remote?.submittedAt ?? take.createdAt);

export const quotedLine = (line: string): string => translate("episode:board.quoted", { line });
