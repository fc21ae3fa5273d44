import { providerName } from "../../../shared/catalog/providers.ts";
import type { Take } from "../../../shared/records.ts";
import { PAUSED, takePhase } from "../../../shared/takes/phase.ts";
import { translate } from "../../app/words.ts";

/** Where a take on its way stands; nothing for any other. */
export function phaseWord(take: Take, now: number): string | undefined {
  const phase = takePhase(take, now);
  return phase ? translate(`common:phase.${phase.code}`) : undefined;
}

/** Those that the creator can do something about, or that pass by themselves. */
const PAUSES = ["keyRefused", "noCredit", "noKey", "offline", "notDownloaded"] as const;

/** Why nobody checks a take on its way, and what brings it in; nothing where that is not known. */
export function pausedWhy(take: Take, now: number): string | undefined {
  if (takePhase(take, now)?.code !== "paused") return undefined;
  const why = PAUSES.find((pause) => take.phase === PAUSED[pause]);
  const provider = providerName(take.provider ?? take.modelLabel);
  return why && translate(`episode:film.paused.${why}`, { provider });
}

/** Since when a take has been made; nothing for one that nobody checks. */
export const madeSince = (take: Take, now: number): string | undefined =>
  takePhase(take, now)?.code === "paused"
    ? undefined
    : (take.remote?.submittedAt ?? take.createdAt);

const OWN_MARKS = /^\s*[«“"].*[»”"]\s*$/su;

/** A line that its writer put in quotation marks keeps them, without a second pair around it. */
export const quotedLine = (line: string): string =>
  OWN_MARKS.test(line) ? line : translate("episode:board.quoted", { line });
