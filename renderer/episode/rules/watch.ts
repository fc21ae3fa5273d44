import type { Production, Shot, WatchFinding } from "../../../shared/records.ts";
import { differs, isWatchedAs } from "../../../shared/writer/watch.ts";
import { shotsOf } from "../../takes/slots.ts";

/** What the watch of an episode's cut found, against the shots as they are now. */

/** Whether the shot is no longer the one that was watched. */
export const findingStale = (finding: WatchFinding, shot: Shot): boolean =>
  finding.shotId !== shot.id ||
  finding.clip !== shot.selectedTake ||
  finding.picture !== shot.picture ||
  (finding.of !== undefined && !isWatchedAs(shot, finding.of));

/** The creator keeps what was found. */
export const isLeft = (finding: WatchFinding): boolean => Boolean(finding.left);

/** There is a difference to see to, or to leave. */
export const hasDifference = (finding: WatchFinding): boolean => differs(finding) && !finding.left;

/** There is something to draw again, or to leave. */
export const isToMend = (finding: WatchFinding): boolean =>
  Boolean(finding.redraw) || hasDifference(finding);

/** Also what is already settled by holding the shot on its picture. */
export const isOpenFinding = (finding: WatchFinding): boolean =>
  Boolean(finding.held) || isToMend(finding);

/** How many findings keep the cut from being rendered. */
export function openFindings(production: Production): number {
  const shots = new Map(shotsOf(production).map((shot) => [shot.id, shot]));
  const isCurrent = (finding: WatchFinding): boolean => {
    const shot = shots.get(finding.shotId);
    return shot !== undefined && !findingStale(finding, shot);
  };
  return (production.watch?.shots ?? []).filter((one) => isToMend(one) && isCurrent(one)).length;
}

/** Also without a watch. */
export function watchOutOfDate(production: Production): boolean {
  const findings = production.watch?.shots;
  const shots = shotsOf(production);
  return (
    findings?.length !== shots.length ||
    shots.some((shot, place) => {
      const finding = findings[place];
      return !finding || findingStale(finding, shot);
    })
  );
}
