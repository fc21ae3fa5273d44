import { expect, test } from "vitest";
import type { PlayedClip, WindowIntent } from "../../../shared/intents.ts";
import type { Shot, ShotEdit, WatchFinding } from "../../../shared/records.ts";
import { isWatchedAs, watchFingerprint } from "../../../shared/writer/watch.ts";
import { type Folder, NOW, series, shotsOf, withShot } from "./commands.fixture.ts";
import { landWatch } from "./landWatch.ts";
import { requireProduction } from "./lookUps.ts";
import { commandFor } from "./table.ts";

const line = { text: "Who is there?" };
const watched = { line, picture: "gen_picture", selectedTake: "gen_clip" };
const finding: WatchFinding = {
  shotId: "shot_a",
  clip: "gen_clip",
  picture: "gen_picture",
  of: watchFingerprint({ line }),
  route: "default",
  n: 1,
  mouth: "visible",
  pictureMouth: "hidden",
  drift: "",
};
const land = (folder: Folder, found: Partial<WatchFinding>, clips?: Record<string, PlayedClip>) => {
  const shots = [{ ...finding, ...found }];
  folder.run(landWatch, {
    type: "landWatch",
    productionId: "prod_one",
    runId: "run_1",
    at: NOW,
    shots,
    ...(clips && { clips }),
  });
  const { watch } = requireProduction(folder, "prod_one");
  return { ...watch?.shots[0], still: shotsOf(folder, "prod_one")[0]?.still };
};

const off = { line: { ...line, characterId: "char_tom", offScreen: true } };
const over = { ...off, characters: ["char_tom"] };
test.each<[string, Partial<WatchFinding>, Partial<Shot>, object]>([
  ["whose picture hides it holds the shot", {}, {}, { held: true, still: true }],
  ["that the picture shows asks for another", { pictureMouth: "visible" }, {}, { redraw: true }],
  ["in a still asks for another picture", { route: "still" }, {}, { redraw: true }],
  ["in another clip than today's does nothing", { clip: "gen_earlier" }, {}, {}],
  ["before the line changed does nothing", { of: "00000000" }, {}, {}],
  ["filmed in sync does nothing", { route: "lips" }, {}, {}],
  ["without words does nothing", { of: watchFingerprint({}) }, { line: { text: " " } }, {}],
  ["under a voice-over does nothing", { of: watchFingerprint(over) }, over, {}],
  [
    "of somebody off screen holds the shot",
    { of: watchFingerprint(off) },
    off,
    { held: true, still: true },
  ],
])("a mouth that shows, %s", (_, found, members, done) => {
  const folder = withShot(series(), "prod_one", "shot_a", { ...watched, ...members });
  const { held, redraw, still } = land(folder, found);
  expect({ held, redraw, still }).toEqual(done);
});

test.each<[string, ShotEdit | undefined, PlayedClip, number]>([
  ["as planned", undefined, { inSec: 0.375, outSec: 4.375, playedSec: 4 }, 4],
  [
    "as long as it was trimmed to",
    { outSec: 2.875 },
    { inSec: 0.375, outSec: 2.875, playedSec: 2.5 },
    2.5,
  ],
  ["as long as its line left of it", { inSec: 1 }, { inSec: 1, outSec: 5.5, playedSec: 4.5 }, 4.5],
  [
    "as long as it played faster",
    { speed: { rate: 2 } },
    { inSec: 0.375, outSec: 4.375, playedSec: 2 },
    2,
  ],
  [
    "as long as its trimmed and fast end left it",
    { inSec: 1, outSec: 4, speed: { rate: 2 } },
    { inSec: 1, outSec: 4, playedSec: 1.5 },
    1.5,
  ],
])(
  "a shot is held %s, and then plays the same part once it moves again",
  (_, edit, clip, seconds) => {
    const folder = withShot(series(), "prod_one", "shot_a", {
      ...watched,
      ...(edit && { edit }),
    });
    const { of } = land(
      folder,
      { of: watchFingerprint({ line, ...(edit && { edit }) }) },
      { shot_a: clip },
    );
    const [shot] = shotsOf(folder, "prod_one");
    const { inSec, outSec } = clip;
    expect(shot).toMatchObject({ still: true, durationSec: seconds });
    expect(shot?.edit).toEqual(edit && { ...edit, inSec, outSec });
    expect(shot && isWatchedAs(shot, of)).toBe(true);
  },
);

const edit = (folder: Folder, intent: WindowIntent) => folder.run(commandFor(intent), intent);
const first = { productionId: "prod_one", shotId: "shot_a" };
test.each<[string, Partial<WatchFinding>, WindowIntent]>([
  ["left", { pictureMouth: "visible" }, { type: "leaveWatchDrift", ...first }],
  ["had filmed moving again", {}, { type: "editShowShot", ...first, patch: { still: undefined } }],
])("a mouth that the creator %s is no matter of the next watch", (_, found, keep) => {
  const folder = withShot(series(), "prod_one", "shot_a", watched);
  const asked = land(folder, found);
  expect(asked.held ?? asked.redraw).toBe(true);
  edit(folder, keep);
  // A difference that is found in between is a matter of its own.
  for (const drift of ["", "The coat is red.", ""]) {
    const { left, held, redraw, still } = land(folder, { ...found, drift });
    expect({ left, held, redraw, still }).toEqual(drift ? {} : { left: true });
  }
  expect(land(folder, { ...found, clip: "gen_new" }).left).toBeUndefined();
});

test.each<[string, left: boolean, Partial<WatchFinding>, ShotEdit?]>([
  ["the same shot", true, {}],
  ["another clip", false, { clip: "gen_new" }],
  ["a trim", false, {}, { inSec: 1 }],
  ["a trim set back", true, {}, {}],
])("a drift that the creator left, then %s: it stays so is %s", (_, left, found, edit) => {
  const folder = withShot(series(), "prod_one", "shot_a", watched);
  const drift = { mouth: "none", drift: "The coat is red." } as const;
  land(folder, drift);
  const leave = {
    type: "leaveWatchDrift",
    productionId: "prod_one",
    shotId: "shot_a",
  } as const;
  folder.run(commandFor(leave), leave);
  const now = { line, ...(edit && { edit }) };
  withShot(folder, "prod_one", "shot_a", now);
  const again = land(folder, { ...drift, ...found, of: watchFingerprint(now) });
  expect(Boolean(again.left)).toBe(left);
});
