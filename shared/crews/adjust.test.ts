/*
 * Pins how a creator's changes to a crew are read, applied, refused and taken back. The copy cases
 * go through a helper that reads a crew's present adjustment, lays a partial change over it and
 * applies the result, so a difference in the outcome comes from that change. Copies are then
 * compared with the release their origin names, or with themselves where that release can't be
 * found. The later cases run the check on one shared show and crew, two of whose models are absent
 * from the fixture catalog, which tells a model that merely stays from one newly chosen.
 */
import { expect, test } from "vitest";
import type { CrewAdjustment } from "../intents.ts";
import type { Crew, FormatId } from "../records.ts";
import { copy, type Patch, patched } from "../values.ts";
import { adjustedCopy, adjustmentOf, changedGroups, checkAdjustment } from "./adjust.ts";
import { newShowCrew } from "./copies.ts";
import { catalog, IMAGE, SILENT, SPOKEN, UNPRICED, WRITER } from "./crews.fixture.ts";
import { CREW_RELEASES, type CrewReleases, FORMAT_CREWS } from "./crews.ts";
import { crewHash, writingHash } from "./hashes.ts";
import { adjustable, resetCopy } from "./reset.ts";
import { rulesOver } from "./writerRules.ts";

/**
 * The merge is shallow: a change that carries `models` replaces the whole set, so callers spread
 * the present models into it first.
 */
const adjust = (
  crew: Crew,
  format: FormatId,
  change: Partial<CrewAdjustment>,
  releases?: CrewReleases,
): Crew => {
  // `releases` is left out rather than passed as undefined when a test has none of its own.
  const of = { copy: crew, format, ...(releases && { releases }) };
  return adjustedCopy({ ...of, adjustment: { ...adjustmentOf(of), ...change } });
};

test.each(
  Object.entries(FORMAT_CREWS).flatMap(([format, crews]) =>
    crews.map(({ id }) => [id, format as FormatId] as const),
  ),
)("the adjustment of an untouched %s crew changes nothing", (id, format) => {
  // Reading an adjustment and applying it must be exact inverses here. Otherwise, saving without
  // touching anything would mark groups as changed.
  const crew = newShowCrew(format, id);
  expect(adjust(crew, format, {})).toEqual(crew);
  expect(changedGroups({ copy: crew, format })).toEqual([]);
});

test.each([[undefined], [[null]]])(
  "a copy without models, whose rules are %j, is compared all the same",
  (rules) => {
    const crew = { ...newShowCrew("series"), rules, models: undefined };
    // The trip through JSON drops keys that hold undefined, as a saved file would: `models` is
    // gone in both cases, and `rules` is either gone or null.
    const lost: Crew = JSON.parse(JSON.stringify(crew));
    const roles = ["text", "image", "video", "lines", "wides"];
    // The origin still leads to the release, so what the copy lost counts as changed. `references`
    // isn't listed, because it reads the same on both sides.
    expect(changedGroups({ copy: lost, format: "series" })).toEqual([...roles, "rules"]);
    // Without an origin the copy is its own baseline, and nothing can differ from itself.
    const { origin: _, ...unknown } = lost;
    expect(changedGroups({ copy: unknown, format: "series" })).toEqual([]);
  },
);

test("an adjusted crew still names its release, and goes back to it", () => {
  const crew = newShowCrew("series");
  // Music is given to a series on purpose: only a film takes it, so it stays "under" below. Of the
  // two rules, the first has its white space collapsed and the blank one is dropped.
  const adjusted = adjust(crew, "series", {
    models: { ...adjustmentOf({ copy: crew, format: "series" }).models, image: IMAGE, wides: null },
    pace: "fast",
    sound: false,
    music: "spotted",
    rules: ["  Nobody\n lies. ", " "],
  });
  expect(adjusted).toMatchObject({
    models: { image: IMAGE, video: crew.models.video },
    averageShotSec: 3,
    sound: false,
    music: "under",
    rules: ["Nobody lies."],
    structure: crew.structure,
    origin: crew.origin,
  });
  // A null for an optional role takes the key out of the copy instead of storing null.
  expect(adjusted.models).not.toHaveProperty("wides");
  expect(changedGroups({ copy: adjusted, format: "series" })).toEqual([
    "image",
    "wides",
    "pace",
    "sound",
    "rules",
  ]);
  const show = { format: "series", crew: adjusted } as const;
  expect(adjustable(show)).toBe(true);
  // "crew" as a pace means the release's pace, not that of the copy being adjusted: the result is
  // the released shot length, not the 3 set above.
  expect(adjust(adjusted, "series", { pace: "crew" }).averageShotSec).toBe(crew.averageShotSec);
  expect(resetCopy(show)).toEqual(crew);
});

test("a film's music counts from its release, spotted where it names none", () => {
  const festival = newShowCrew("film", "festival");
  // The pace is ignored in a film, so the music is the one difference from the release.
  expect(adjust(festival, "film", { music: "under", pace: "slow" })).toEqual({
    ...festival,
    music: "under",
  });
  // Choosing what the release amounts to writes the release's own value back, even if that is
  // undefined. The copy then equals the untouched one and music no longer counts as changed.
  expect(adjust({ ...festival, music: "under" }, "film", { music: "spotted" })).toEqual(festival);
  expect(adjust(newShowCrew("film", "comedy"), "film", { music: "spotted" }).music).toBe("spotted");
});

test("a release that is no longer listed as it was is its copy's own base", () => {
  const [first] = FORMAT_CREWS.vertical;
  // The same id and version with other content, so the hash in the copy's origin no longer matches
  // the listed release.
  const rebuilt = { ...CREW_RELEASES, [first.id]: [{ ...first, averageShotSec: 9 }] };
  const crew = { ...newShowCrew("vertical"), averageShotSec: 4 };
  const show = { format: "vertical", crew } as const;
  expect(adjustable(show)).toBe(true);
  expect(adjustable(show, rebuilt)).toBe(false);
  // With no matching release to count from, "crew" keeps the copy's own 4 seconds. Going back
  // still works, and takes the 9 of the release as it is listed now.
  expect(adjust(crew, "vertical", { pace: "crew" }, rebuilt).averageShotSec).toBe(4);
  expect(resetCopy(show, rebuilt)?.averageShotSec).toBe(9);
});

test.each<[string, Patch<Crew> | undefined, boolean]>([
  ["a show from before crews", undefined, false],
  ["a copy of schema 1", { schema: 1 }, false],
  ["a copy from before origins were kept", { origin: undefined }, true],
  ["a crew of one's own without an origin", { id: "crew_abcdefghijkl", origin: undefined }, true],
])("whether %s may be adjusted", (_, change, may) => {
  // An undefined change makes no crew at all, while a change with `origin: undefined` makes a crew
  // that lacks only its origin.
  const crew = change && patched(newShowCrew("series"), change);
  expect(adjustable({ format: "series", crew })).toBe(may);
});

test("going back to the release keeps the writing that was kept and the version set aside", () => {
  const [first] = FORMAT_CREWS.series;
  const second: Crew = { ...copy(first), version: 2, rules: ["New."] };
  const third: Crew = { ...copy(second), version: 3 };
  // The origin names two versions: the crew follows version 2, but its writing stayed at version
  // 1, and version 3 was declined.
  const crew: Crew = {
    ...copy(first),
    version: 2,
    sound: false,
    rules: ["Mine."],
    origin: {
      release: { id: first.id, version: 2, hash: crewHash(second, "series") },
      writing: { version: 1, hash: writingHash(first, "series") },
      declined: 3,
    },
  };
  const releases = { ...CREW_RELEASES, [first.id]: [first, second, third] };
  // Sound returns from version 2 and the rules from version 1, so "Mine." is gone and "New."
  // doesn't come in. The origin stays whole, so version 3 remains declined.
  expect(resetCopy({ format: "series", crew }, releases)).toEqual({
    ...second,
    rules: first.rules,
    origin: crew.origin,
  });
});

const show = { format: "series", resolution: "720p" } as const;
/**
 * The text and image models are missing from the fixture catalog. `models` is replaced whole, so
 * no model is named for lines or wides, and lines fall to the clip model.
 */
const crew: Crew = {
  ...newShowCrew("series"),
  models: { text: "openrouter:old/writer", image: "openrouter:old/image", video: SPOKEN },
};
const kept = adjustmentOf({ copy: crew, format: "series" });
const models = (change: Partial<CrewAdjustment["models"]>) => ({
  models: { ...kept.models, ...change },
});

test.each([
  { name: "models that the catalog lost stay", change: {}, refused: null },
  { name: "a role without a model", change: models({ video: "" }), refused: "video" },
  { name: "a model for each role", change: models({ text: WRITER, image: IMAGE }), refused: null },
  { name: "a model without a price", change: models({ image: UNPRICED }), refused: "image" },
  { name: "a silent model for wides", change: models({ wides: SILENT }), refused: null },
  { name: "a silent model for lines", change: models({ lines: SILENT }), refused: "lines" },
  // Lines fall to the clip model too.
  { name: "a silent model for clips", change: models({ video: SILENT }), refused: "lines" },
  {
    name: "a silent model for clips, with another for lines",
    change: models({ video: SILENT, lines: SPOKEN }),
    refused: null,
  },
])("$name: $refused", ({ change, refused }) => {
  // `change` is either empty or a complete set of models, so it can be spread straight over the
  // kept adjustment.
  const check = { show, copy: crew, adjustment: { ...kept, ...change }, clear: [] };
  expect(checkAdjustment({ ...check, catalog })).toEqual(
    refused && { code: "model_unfit", role: refused },
  );
  // Without a catalog no new model can be confirmed, so a changed role is refused, while an
  // adjustment that leaves the models alone still passes.
  const unchanged = Object.keys(change).length === 0;
  expect(checkAdjustment({ ...check, catalog: undefined }) === null).toBe(unchanged);
});

test("a role that the show's own model hides is tested all the same, and one set free again", () => {
  const own = { ...show, models: { image: IMAGE, video: SPOKEN } };
  // The show's own image and clip models stand in front of the crew's, so the crew's lost image
  // model isn't in use here.
  const check = { catalog, show: own, copy: crew, adjustment: kept, clear: [] };
  expect(checkAdjustment(check)).toBeNull();
  // The check compares the routes twice, with the show's own choices and without them. The second
  // comparison finds a bad crew model that would surface only once the show's choice is taken
  // back.
  expect(
    checkAdjustment({ ...check, adjustment: { ...kept, ...models({ wides: UNPRICED }) } }),
  ).toEqual({ code: "model_unfit", role: "wides" });
  // Taking back the show's image choice brings the crew's lost image model into use. For the show
  // that is a change of route, so the model must be on offer, although the crew itself didn't
  // change.
  expect(checkAdjustment({ ...check, clear: ["image"] })).toEqual({
    code: "model_unfit",
    role: "image",
  });
});

test.each([
  ["count", Array(9).fill("a")],
  [null, [...Array(8).fill("a"), " \n "]],
  ["each", ["a".repeat(2001)]],
  [null, [` ${"a".repeat(2000)}  `, "a".repeat(2000)]],
  ["total", Array(8).fill("a".repeat(501))],
])("rules past their cap: %s", (cap, rules) => {
  // Rules are measured after cleaning: a blank ninth doesn't count, and spaces around 2000
  // characters don't make them too long. Two rules of 2000 pass together at 4000, while eight of
  // 501 make 4008 and exceed the total, though each is short enough.
  expect(rulesOver(rules)).toBe(cap);
  const check = { catalog, show, copy: crew, adjustment: { ...kept, rules }, clear: [] };
  expect(checkAdjustment(check)).toEqual(cap && { code: "rules_too_long", cap });
});
