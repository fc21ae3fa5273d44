/*
 * Checks which changes a show's crew allows, and how a newer release meets a crew that its creator
 * has altered. The table runs `crewChangesOf` against `CREW_RELEASES`, while the offers are made
 * against `newer`, a set of test releases built from them. Shows come from the fixture with the
 * crew of the case put in. The last test covers episodes whose file can't be read.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { CREW_RELEASES } from "../../../shared/crews/crews.ts";
import { withTestReleases } from "../../../shared/crews/offers.ts";
import type { Crew, FormatId, Show } from "../../../shared/records.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { production, show } from "../../takes/takes.fixture.ts";
import { crewChangesOf } from "./crewChanges.ts";
import { offerBasis, offerOf, updateWith } from "./crewUpdate.ts";

const studio = newShowCrew("vertical");
const wan = "openrouter:alibaba/wan-3.0";
/** Changed by the creator in the very role that the newer release changes. */
const yours: Crew = { ...studio, models: { ...studio.models, wides: "openrouter:maker/wide" } };
const newer = withTestReleases(CREW_RELEASES);

/**
 * The crew is taken as `unknown` and cast, so that rows can pass ones that break the type, such as
 * `models: "all"`.
 */
const made = (crew: unknown, format: FormatId = "vertical"): Show => ({
  ...show({ seasonSize: 2 }, format),
  crew: crew as Crew,
});

const withPlan = (beats: number): Show => ({
  ...made(studio),
  plan: Array.from({ length: beats }, (_, at) => ({ n: at + 1, title: "", summary: "" })),
});

/**
 * `written` is a number of productions, here without shots. The result keeps the names of the
 * changes that are allowed, in the order of the object's members, so the expected lists depend on
 * that order.
 */
const changesOf = (one: Show, written = 0) =>
  Object.entries(crewChangesOf(one, Array(written).fill(production([])), CREW_RELEASES, []))
    .filter(([, may]) => may)
    .map(([change]) => change);

// The season size is 2, so one written episode still leaves room for "change" and two do not,
// unless the plan holds three beats. Crews that are malformed or of the older schema allow nothing
// at all.
test.each<[string, Show, number, string[]]>([
  ["as Mivo made it", made(studio), 1, ["adjust", "change"]],
  ["whose every episode is written", made(studio), 2, ["adjust"]],
  ["whose plan is longer than its season", withPlan(3), 2, ["adjust", "change"]],
  ["that the creator changed", made(yours), 0, ["adjust", "change", "back"]],
  ["of the creator's own", made({ ...yours, id: "crew_000000000001" }), 0, ["adjust", "change"]],
  ["of a film", made(newShowCrew("film"), "film"), 0, ["adjust"]],
  [
    "made by an earlier build of the same release",
    made({ ...studio, origin: { release: { id: "studio", version: 1, hash: "0" } } }),
    0,
    ["updateFirst", "change"],
  ],
  ["from before crews could change", made({ ...studio, schema: 1 }), 0, []],
  ["without its models", made({ ...studio, models: "all" }), 0, []],
  ["with a model of no name", made({ ...studio, models: { wides: {} } }), 0, []],
  ["with shots of no length", made({ ...studio, averageShotSec: 0 }), 0, []],
  ["with half an origin", made({ ...studio, origin: { release: {} } }), 0, []],
])("what may change of a crew %s", (_name, one, written, changes) => {
  expect(changesOf(one, written)).toEqual(changes);
});

test("the creator's value stays until they give it up", () => {
  const asked = made(yours);
  const offer = offerOf(asked, newer);
  if (!offer) throw new Error("no offer");
  // `theirs` names the groups in which the creator gives up their own value; empty, it keeps them
  // all.
  const answer = { written: true, writing: false, theirs: [] };
  const kept = updateWith(asked, offer, answer, newer);
  // `wides` was changed on both sides, so it lands in `keep` and nothing moves. Once named in
  // `theirs` it leaves `keep`, turns up in `asks`, and the result takes the release's model,
  // `wan`.
  expect(kept).toMatchObject({ keep: ["wides"], moves: [], writingOffered: true });
  expect(kept.result.models.wides).toBe(yours.models.wides);
  const taken = updateWith(asked, offer, { ...answer, theirs: ["wides"] }, newer);
  expect(taken).toMatchObject({ keep: [], asks: [{ group: "wides" }] });
  expect(taken.result.models.wides).toBe(wan);
  // A rule that is null makes the crew unreadable, and then there is no offer, even with a newer
  // release.
  expect(offerOf(made({ ...studio, rules: [null] }), newer)).toBeUndefined();
});

test("an episode that does not read counts as written", () => {
  const file = "productions/prod_1.json";
  const problems = [{ file, kind: "production", reason: "" } as const];
  const written = (members: object) => offerBasis(made(studio), folderView(members)).written;
  // An empty folder gives false. A single problem of kind "production" is enough for true, though
  // no episode was read.
  expect([written({}), written({ problems })]).toEqual([false, true]);
});
