import type { IntentOf, PlayedClip } from "../../../shared/intents.ts";
import type { Shot, WatchFinding } from "../../../shared/records.ts";
import { isVoiceOver, lineText } from "../../../shared/shots/freshness.ts";
import { own, toTenth } from "../../../shared/values.ts";
import { differs, isWatchedAs, watchFingerprint } from "../../../shared/writer/watch.ts";
import { changed } from "./changed.ts";
import type { Command } from "./command.ts";
import { requireProduction } from "./lookUps.ts";
import { putProduction } from "./putRecords.ts";

/** What the last watch found in the same shot, where nothing that it rests on has changed. */
function foundBefore(
  finding: WatchFinding,
  before: readonly WatchFinding[],
  shot: Shot | undefined,
): WatchFinding | undefined {
  const earlier = before.find(({ shotId }) => shotId === finding.shotId);
  const isSame =
    earlier?.clip === finding.clip &&
    earlier?.picture === finding.picture &&
    (earlier?.of === finding.of ||
      [earlier, finding].every((one) => shot && isWatchedAs(shot, one?.of)));
  return isSame ? earlier : undefined;
}

/** The creator left a mouth that shows, of which nothing is asked since, or had the shot move again that was held. */
const keepsMouth = ({ held, redraw, mouth }: WatchFinding, shot: Shot): boolean =>
  held ? !shot.still : mouth === "visible" && !redraw;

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
  if (isVoiceOver(shot)) return undefined;
  if (route === "still") return "redraw";
  if (clip !== shot.selectedTake) return undefined;
  const canHold = clip !== undefined && !shot.still;
  return canHold && (pictureMouth === "hidden" || pictureMouth === "none") ? "held" : "redraw";
}

/**
 * The shot as its picture, for as long as its clip played where the creator trimmed that or had it play faster. Which
 * part of it did is noted: once it moves again, the shot plays the same.
 */
function heldShot(shot: Shot, clip: PlayedClip | undefined): Shot {
  const still = { ...shot, still: true };
  const { inSec, outSec, speed } = shot.edit ?? {};
  if ((inSec ?? outSec ?? speed) === undefined || !clip) return still;
  return {
    ...still,
    durationSec: toTenth(clip.playedSec),
    edit: { ...shot.edit, inSec: clip.inSec, outSec: clip.outSec },
  };
}

export const landWatch: Command<IntentOf<"landWatch">> = (state, intent, context) => {
  const production = requireProduction(state, intent.productionId);
  const before = production.watch?.shots ?? [];
  const shots = new Map(
    production.sequences.flatMap(({ shots }) => shots).map((shot) => [shot.id, shot]),
  );
  const held = new Map<string, Shot>();
  const findings = intent.shots.map((finding): WatchFinding => {
    const shot = shots.get(finding.shotId);
    const earlier = foundBefore(finding, before, shot);
    const done = shot && remedy(shot, finding);
    const isKept = done && earlier && keepsMouth(earlier, shot);
    const isLeft = differs(finding) ? earlier?.left && differs(earlier) : isKept;
    const still =
      shot && done === "held" && !isKept
        ? heldShot(shot, own(intent.clips ?? {}, shot.id))
        : undefined;
    if (still) held.set(still.id, still);
    return {
      ...finding,
      ...(still && finding.of !== undefined && { of: watchFingerprint(still) }),
      ...(isLeft && { left: true }),
      ...(done && !isKept && { [done]: true }),
    };
  });
  const sequences = production.sequences.map((sequence) => ({
    ...sequence,
    shots: sequence.shots.map((shot) => held.get(shot.id) ?? shot),
  }));
  const watch = { runId: intent.runId, at: intent.at, shots: findings };
  return changed(state, [putProduction({ ...production, sequences, watch }, context)]);
};
