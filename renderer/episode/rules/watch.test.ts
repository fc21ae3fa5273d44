/*
 * Checks the rules that set the findings of a watch against the shots as they are now. One shot
 * and one finding that agree are the starting point, and each case overrides a few members of
 * either. The results are whether a finding is open or left, how many hold the render back, and
 * whether the whole watch is out of date.
 */
import { expect, test } from "vitest";
import type { Shot, WatchFinding } from "../../../shared/records.ts";
import { watchFingerprint } from "../../../shared/writer/watch.ts";
import { production, shot } from "../../takes/takes.fixture.ts";
import { isLeft, isOpenFinding, openFindings, watchOutOfDate } from "./watch.ts";

const watched = shot("shot_1", { picture: "gen_1", selectedTake: "gen_2" });

const finding = (members: Partial<WatchFinding> = {}): WatchFinding => ({
  shotId: "shot_1",
  clip: "gen_2",
  picture: "gen_1",
  of: watchFingerprint(watched),
  n: 1,
  route: "default",
  mouth: "none",
  drift: "",
  ...members,
});

/**
 * Without findings the production gets no watch at all, which is another case than a watch with an
 * empty list.
 */
const episode = (shots: readonly Shot[], found?: readonly WatchFinding[]) =>
  production(
    shots,
    {},
    found ? { watch: { runId: "run_1", at: "2026-12-14T21:40:00.000Z", shots: [...found] } } : {},
  );

const aged = { name: "Ines", age: 30, portrait: 60 };

// Held alone is open yet holds nothing back. Leaving a finding settles its drift or mouth but not
// a redraw, so the last row is open and left at once and still counts 1.
test.each<[string, Partial<WatchFinding>, { open: boolean; left: boolean; holds: number }]>([
  ["nothing", {}, { open: false, left: false, holds: 0 }],
  ["a shot held as its picture", { held: true }, { open: true, left: false, holds: 0 }],
  ["a picture to draw again", { redraw: true }, { open: true, left: false, holds: 1 }],
  ["a drift", { drift: "another hat" }, { open: true, left: false, holds: 1 }],
  ["another age", { aged }, { open: true, left: false, holds: 1 }],
  ["a drift that was left", { drift: "a hat", left: true }, { open: false, left: true, holds: 0 }],
  [
    "a mouth that was left",
    { mouth: "visible", left: true },
    { open: false, left: true, holds: 0 },
  ],
  [
    "a mouth, and a drift that was left",
    { redraw: true, drift: "a hat", left: true },
    { open: true, left: true, holds: 1 },
  ],
])("%s is open, is left, holds the render back", (_, members, expected) => {
  const found = finding(members);
  const holds = openFindings(episode([watched], [found]));
  expect({ open: isOpenFinding(found), left: isLeft(found), holds }).toEqual(expected);
});

test.each<[string, Partial<Shot>, boolean, of?: "unknown"]>([
  ["nothing", {}, false],
  ["the clip", { selectedTake: "gen_3" }, true],
  ["the picture", { picture: "gen_3" }, true],
  ["a trim", { edit: { inSec: 1 } }, true],
  ["a trim that was set back", { edit: {} }, false],
  ["a line without words", { line: { characterId: "char_ines", text: " " } }, false],
  ["a line", { line: { characterId: "char_ines", text: "Twelve." } }, true],
  ["the description", { description: "New" }, false],
  [
    "a trim of a shot whose finding tells no more than its takes",
    { edit: { inSec: 1 } },
    false,
    "unknown",
  ],
])("changed since the watch: %s", (_, members, stale, of) => {
  // The "unknown" row drops the fingerprint, so just the shot, clip and picture are compared and a
  // trim goes unnoticed.
  const { of: print, ...found } = finding({ drift: "a hat" });
  const now = episode(
    [{ ...watched, ...members }],
    [of ? found : { ...found, ...(print !== undefined && { of: print }) }],
  );
  // The drift makes the finding count while it is current, so a stale one shows up twice: the
  // watch is out of date and the count falls from 1 to 0.
  expect([watchOutOfDate(now), openFindings(now)]).toEqual(stale ? [true, 0] : [false, 1]);
});

test("an episode is watched once all its shots are, in their order", () => {
  const other = { ...watched, id: "shot_2" };
  const findings = [finding({ drift: "a hat" }), finding({ shotId: "shot_2" })];
  expect(watchOutOfDate(episode([watched, other]))).toBe(true);
  expect(watchOutOfDate(episode([watched, other], findings))).toBe(false);
  // Findings are matched to shots by place, so the same two shots swapped are out of date.
  expect(watchOutOfDate(episode([other, watched], findings))).toBe(true);
  expect(watchOutOfDate(episode([watched], findings))).toBe(true);
  expect(openFindings(episode([other], findings))).toBe(0);
});
