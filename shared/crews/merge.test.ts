/*
 * Checks how a newer release reaches a crew copy: when it is offered, which side wins in each
 * group, and what origin the result records. The tests build a table with a second version of the
 * first series crew, change the creator's copy, the release or both, and run the offer and the
 * merge on that same table. The last test takes a crew saved as the creator's own through the same
 * steps.
 */
import { expect, test } from "vitest";
import type { Crew } from "../records.ts";
import { copy } from "../values.ts";
import { newShowCrew, releasedCopy } from "./copies.ts";
import { CREW_RELEASES, type CrewReleases, FORMAT_CREWS } from "./crews.ts";
import { crewHash, writingHash } from "./hashes.ts";
import { type CrewUpdate, crewUpdate } from "./merge.ts";
import { newOwnCrew } from "./newOwn.ts";
import { crewOffer, declined, originOf, withTestReleases } from "./offers.ts";
import { ownOffer, updateOwn } from "./ownUpdates.ts";

const FORMAT = "series";
/**
 * The default of its format, which newShowCrew(FORMAT) copies too. Expected hashes are computed
 * from it, so both must stay the same crew.
 */
const [first] = FORMAT_CREWS.series;

/** The table with a second version of the first series crew. */
const withSecond = (change: Partial<Crew>): CrewReleases => ({
  ...CREW_RELEASES,
  [first.id]: [first, { ...copy(first), ...change, version: 2 }],
});

/**
 * The change is spread at the top level only, so a changed model must come with the whole models
 * object. The origin still names version 1, which is what makes the change count as the creator's.
 */
const yours = (change: Partial<Crew> = {}): Crew => ({ ...newShowCrew(FORMAT), ...change });

/**
 * Goes through crewOffer first, so the merge gets the origin and release that were really offered.
 * The same table goes to both, as the merge looks up its base there; more comes last and overrides
 * the defaults.
 */
const update = (releases: CrewReleases, crew: Crew, more: Partial<CrewUpdate> = {}) => {
  const offer = crewOffer({ format: FORMAT, crew }, releases);
  if (!offer) throw new Error("nothing is offered");
  return crewUpdate({
    copy: crew,
    format: FORMAT,
    origin: offer.origin,
    release: offer.release,
    written: false,
    writing: false,
    keep: [],
    releases,
    ...more,
  });
};

const images = (image: string) => ({ models: { ...first.models, image } });

test("a newer release is offered until it is set aside, and a newer one again", () => {
  const second = withSecond({ sound: false });
  const show = { format: FORMAT, crew: yours() } as const;
  expect(crewOffer(show)).toBeNull();
  expect(crewOffer(show, second)).toMatchObject({ release: { version: 2 }, earlier: false });

  // Setting version 2 aside hides that version alone: a table with a version 3 brings a new offer.
  // The update then builds the origin anew from the release, which drops the declined mark.
  const aside = { ...show, crew: declined(show, 2, second) };
  expect(crewOffer(aside, second)).toBeNull();
  expect(crewOffer(aside, withTestReleases(second))?.release.version).toBe(3);
  expect(update(withTestReleases(second), aside.crew ?? first).result.origin).not.toHaveProperty(
    "declined",
  );
});

test("a copy without an origin is recognised by what it makes", () => {
  const { origin: _, ...crew } = yours();
  expect(originOf({ format: FORMAT, crew })).toEqual(yours().origin);
  // JSON.parse gets the value past the type check: an origin without a release must be treated
  // like none.
  const damaged: Crew = { ...crew, origin: JSON.parse('{"declined":2}') };
  expect(originOf({ format: FORMAT, crew: damaged })).toEqual(yours().origin);
  // With the sound off the content no longer has the print of version 1, yet version 1 is still
  // found, and offered as an earlier one.
  const changed = { ...crew, sound: false };
  expect(originOf({ format: FORMAT, crew: changed })?.release.version).toBe(1);
  expect(crewOffer({ format: FORMAT, crew: changed })).toMatchObject({
    release: { version: 1 },
    earlier: true,
  });
});

// The table used here does hold a version 2, so null comes from the state of the copy and not from
// a lack of newer releases.
test.each([
  ["a copy of a newer desk", { origin: { release: { id: first.id, version: 9, hash: "" } } }],
  ["a copy of an older schema", { schema: 1 }],
  ["a crew of one's own", { id: "crew_abcdefghijkl" }],
  ["a damaged copy", JSON.parse('{"models":[]}')],
])("%s is offered nothing", (_, change) => {
  const crew = { ...yours(), ...change };
  expect(crewOffer({ format: FORMAT, crew }, withSecond({ sound: false }))).toBeNull();
});

test("a model that only the creator changed stays, one that only the release changed is taken", () => {
  // The release drops wides and the creator swaps video. For wides, yours equals the base and
  // theirs is empty, so the model is deleted and the move ends in "". For video, theirs equals the
  // base, so yours stays without a question.
  const { wides: _, ...models } = first.models;
  const crew = yours({ models: { ...first.models, video: "openrouter:own/video" } });
  const { result, moves, asks } = update(withSecond({ models }), crew);
  expect(result.models).toEqual({ ...models, video: "openrouter:own/video" });
  expect(moves).toEqual([{ group: "wides", from: first.models.wides, to: "" }]);
  expect(asks).toEqual([]);
  expect(result).toMatchObject({ version: 2, origin: { release: { version: 2 } } });
  // The merge writes to its own copy, so the crew passed in still has the version and origin of
  // version 1.
  expect(crew).toEqual(yours({ models: crew.models }));
});

test("where both changed a model the creator decides", () => {
  const releases = withSecond(images("openrouter:new/image"));
  const crew = yours(images("openrouter:own/image"));
  const ask = { group: "image", yours: "openrouter:own/image", theirs: "openrouter:new/image" };

  // An asked group takes the release's value unless keep names it; asks reports the conflict
  // either way.
  const taken = update(releases, crew);
  expect(taken.asks).toEqual([ask]);
  expect(taken.result.models.image).toBe("openrouter:new/image");

  const kept = update(releases, crew, { keep: ["image"] });
  expect(kept).toMatchObject({ asks: [ask], moves: [] });
  expect(kept.result.models.image).toBe("openrouter:own/image");
  // The origin moves to version 2 although the image was kept, so the next update counts that
  // image as a change from version 2's.
  expect(kept.result.origin?.release).toEqual(releasedCopy(taken.release, FORMAT).origin?.release);
});

const newRules = { rules: ["New rule."] };
const ownRules = { rules: ["My rule."] };

// Without written episodes the writing merges like a model, with a question only where both
// changed. With them it is skipped before a question is raised, unless writing is true: so the
// fifth row asks 0 and the last asks 1, though both sides changed in both.
test.each([
  {
    name: "nothing written, yours untouched",
    own: {},
    ask: {},
    rules: newRules.rules,
    asked: 0,
    offered: false,
  },
  {
    name: "nothing written, both changed",
    own: ownRules,
    ask: {},
    rules: newRules.rules,
    asked: 1,
    offered: false,
  },
  {
    name: "nothing written, both changed and yours kept",
    own: ownRules,
    ask: { keep: ["writing"] as const },
    rules: ownRules.rules,
    asked: 1,
    offered: false,
  },
  {
    name: "written, not taken",
    own: {},
    ask: { written: true },
    rules: first.rules,
    asked: 0,
    offered: true,
  },
  {
    name: "written, both changed, not taken",
    own: ownRules,
    ask: { written: true },
    rules: ownRules.rules,
    asked: 0,
    offered: true,
  },
  {
    name: "written, taken",
    own: {},
    ask: { written: true, writing: true },
    rules: newRules.rules,
    asked: 0,
    offered: true,
  },
  {
    name: "written, both changed, taken",
    own: ownRules,
    ask: { written: true, writing: true },
    rules: newRules.rules,
    asked: 1,
    offered: true,
  },
])("the writing of an updated crew: $name", ({ own, ask, rules, asked, offered }) => {
  const merged = update(withSecond(newRules), yours(own), ask);
  expect(merged.result.rules).toEqual(rules);
  expect(merged.asks).toHaveLength(asked);
  // Worked out from the copy as it was before the merge, so it is true even in the written rows
  // where the writing was taken.
  expect(merged.writingOffered).toBe(offered);
  const kept = { version: 1, hash: writingHash(first, FORMAT) };
  // The origin has a writing entry only while the result's writing differs from the release's.
  // Comparing with === works because the rows hold the very array of newRules.
  expect(merged.result.origin?.writing).toEqual(rules === newRules.rules ? undefined : kept);
});

test("kept writing is compared with the release it came from at the next update", () => {
  const second = withSecond(newRules);
  const kept = update(second, yours(), { written: true }).result;
  // Version 3 returns to the writing of version 1, which the kept writing still equals, so there
  // is nothing to offer or ask.
  const third: CrewReleases = {
    ...second,
    [first.id]: [...(second[first.id] ?? []), { ...first, version: 3 }],
  };
  expect(update(third, kept, { written: true })).toMatchObject({ writingOffered: false, asks: [] });
});

test("a new schema replaces the writing even under written episodes", () => {
  const releases = withSecond({ schema: 3 });
  // Schema 2 becoming 3 sets whole, so the written episodes no longer hold the writing back. The
  // creator's rule goes without an entry in asks; writingReplaced tells of it instead.
  const merged = update(releases, yours(ownRules), { written: true });
  expect(merged).toMatchObject({ whole: true, writingReplaced: true, writingOffered: false });
  expect(merged.result).toMatchObject({ schema: 3, rules: first.rules });
  // Untouched writing is replaced as well, but nothing of the creator's is lost, so the flag stays
  // false.
  expect(update(releases, yours(), { written: true }).writingReplaced).toBe(false);
});

test("a crew of one's own is updated like a copy of its release and stays itself", () => {
  const releases = withSecond({ ...images("openrouter:new/image"), sound: false });
  // The input carries what must not be saved: stray whitespace in the name, a blank style note and
  // a declined version.
  const file = newOwnCrew({
    id: "crew_abcdefghijkl",
    name: "  Night \n shift ",
    format: FORMAT,
    from: {
      ...yours(images("openrouter:own/image")),
      origin: { ...originFor(first), declined: 4 },
    },
    starts: { targetSec: 240, style: "noir", resolution: "720p", styleNote: "  " },
    savedAt: "2026-01-01T00:00:00.000Z",
  });
  expect(file.crew).toMatchObject({
    name: "Night shift",
    starts: { targetSec: 240, style: "noir", resolution: "720p" },
  });
  expect(file.crew.starts).not.toHaveProperty("styleNote");
  expect(file.crew.origin).toEqual(originFor(first));

  expect(ownOffer(file, releases)?.release.version).toBe(2);
  expect(updateOwn({ file, version: 3, take: [], releases })).toBeNull();
  // take works the other way round from keep: with an empty list the image that both changed stays
  // the creator's, while the sound, which only the release changed, still goes off. The file's
  // starts survive too, although crewUpdate lays the release's on its result.
  const kept = updateOwn({ file, version: 2, take: [], releases })?.result;
  expect(kept).toMatchObject({
    id: file.crew.id,
    name: "Night shift",
    starts: file.crew.starts,
    version: 2,
    sound: false,
    models: { image: "openrouter:own/image" },
  });
  const taken = updateOwn({ file, version: 2, take: ["image"], releases })?.result;
  expect(taken?.models.image).toBe("openrouter:new/image");
});

function originFor(release: Crew) {
  return {
    release: { id: release.id, version: release.version, hash: crewHash(release, FORMAT) },
  };
}
