import type { IntentOf } from "../../../shared/intents.ts";
import type { Shot, WatchFinding } from "../../../shared/records.ts";
import { lineText } from "../../../shared/shots/freshness.ts";
import { isWatchedAs } from "../../../shared/writer/watch.ts";
import { changed } from "./changed.ts";
import type { Command } from "./command.ts";
import { requireProduction } from "./lookUps.ts";
import { putProduction } from "./putRecords.ts";

/** Whether the creator left this same drift alone at the last watch. */
function leftBefore(
  finding: WatchFinding,
  before: readonly WatchFinding[],
  shot: Shot | undefined,
): boolean {
  const earlier = before.find(({ shotId }) => shotId === finding.shotId);
  return Boolean(
    earlier?.left &&
      (finding.drift || finding.aged) &&
      earlier.clip === finding.clip &&
      earlier.picture === finding.picture &&
      (earlier.of === finding.of ||
        [earlier, finding].every(({ of }) => shot && isWatchedAs(shot, of))),
  );
}

/**
 * What is done about a mouth that shows, and does not move, while its line is heard: the shot is held on its picture
 * where that hides the mouth, else the picture is to be drawn again.
 */
function remedy(shot: Shot, finding: WatchFinding): "held" | "redraw" | undefined {
  const { mouth, of, route, picture, clip, pictureMouth } = finding;
  const stands =
    mouth === "visible" &&
    (of === undefined || isWatchedAs(shot, of)) &&
    shot.picture !== undefined &&
    shot.picture === picture;
  if (!stands || route === "lips" || shot.lips || lineText(shot) === "") return undefined;
  if (route === "still") return "redraw";
  if (clip !== shot.selectedTake) return undefined;
  const canHold = clip !== undefined && !shot.still;
  return canHold && (pictureMouth === "hidden" || pictureMouth === "none") ? "held" : "redraw";
}

export const landWatch: Command<IntentOf<"landWatch">> = (state, intent, context) => {
  const production = requireProduction(state, intent.productionId);
  const before = production.watch?.shots ?? [];
  const shots = new Map(
    production.sequences.flatMap(({ shots }) => shots).map((shot) => [shot.id, shot]),
  );
  const findings = intent.shots.map((finding): WatchFinding => {
    const shot = shots.get(finding.shotId);
    const done = shot && remedy(shot, finding);
    return {
      ...finding,
      ...(leftBefore(finding, before, shot) && { left: true }),
      ...(done && { [done]: true }),
    };
  });
  const held = new Set(findings.filter(({ held }) => held).map(({ shotId }) => shotId));
  const sequences = production.sequences.map((sequence) => ({
    ...sequence,
    shots: sequence.shots.map((shot) => (held.has(shot.id) ? { ...shot, still: true } : shot)),
  }));
  const watch = { runId: intent.runId, at: intent.at, shots: findings };
  return changed(state, [putProduction({ ...production, sequences, watch }, context)]);
};
