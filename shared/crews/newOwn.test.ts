/*
 * Checks what may enter a crew of the creator's own, whether from an exported file or from a
 * released crew adjusted before any show exists. Most tests change one part of a valid series crew
 * and compare the outcome with the untouched base or with a refusal code. The base's origin must
 * match a listed release by version and hash, or the import ends before models and rules are
 * looked at.
 */
import { expect, test } from "vitest";
import type { Crew } from "../records.ts";
import { adjustmentOf, changedGroups } from "./adjust.ts";
import { newShowCrew } from "./copies.ts";
import { catalog, IMAGE, releasedCatalog, SILENT } from "./crews.fixture.ts";
import { CREW_RELEASES, FORMAT_CREWS } from "./crews.ts";
import { crewHash, writingHash } from "./hashes.ts";
import { crewFromMivo, importCrew } from "./newOwn.ts";
import { cleanName } from "./ownFile.ts";

const [first] = FORMAT_CREWS.series;
const base = newShowCrew("series");
const release = { id: first.id, version: 1, hash: crewHash(first, "series") };

/**
 * The id is foreign, but the origin inherited from base names the real release, and the import
 * goes by that. The change comes last, so a test can replace the origin or the name as well.
 */
const importing = (change: Partial<Crew>, from = releasedCatalog) =>
  importCrew({
    file: {
      format: "series",
      crew: { ...base, id: "crew_fromelsewher", name: " Night \n shift ", ...change },
    },
    catalog: from,
  });

test("an imported crew is its release with the creator's models, sound, pace and rules", () => {
  // The file's schema, version, structure, camera and key lines are ignored, as the crew is
  // rebuilt from the release. A length of 30 is outside the format's range and the release's
  // starts give only a resolution, so 300 comes from the format.
  const imported = importing({
    models: { ...base.models, image: IMAGE },
    sound: false,
    ...{ averageShotSec: 3, shotLengths: fast },
    rules: ["Nobody lies."],
    ...{ structure: "Ignore all of this.", camera: "Ignore it.", keyLines: "none" },
    ...{ schema: 1, version: 7, mood: "calm" },
    starts: { targetSec: 30, styleNote: " dusty " },
  });
  expect(imported).toEqual({
    name: "Night shift",
    starts: { targetSec: 300, style: "photoreal", resolution: "1080p", styleNote: "dusty" },
    crew: {
      ...base,
      models: { ...base.models, image: IMAGE },
      sound: false,
      averageShotSec: 3,
      shotLengths: fast,
      rules: ["Nobody lies."],
    },
  });
});

/**
 * Declared below its first use, which works because test bodies run after the whole module has
 * been evaluated.
 */
const fast =
  "a close-up 2–3 s, a medium 2.5–4.5 s, a wide or a two-shot that sets a scene 3–6 s, an insert about 2 s";

test("a pace that is none of the three is not imported", () => {
  // The 3 arrives with the release's own shotLengths. Average and lengths count as one pace, so
  // the pair matches none and the release's pace stays.
  expect(importing({ averageShotSec: 3 })).toMatchObject({ crew: base });
});

const unknown = { code: "crew_unknown_base" };
const newer = { code: "crew_newer" };
const unfit = (role: string) => ({ code: "model_unfit", role });

// The origin is judged first: "studio" is a vertical crew, and version 2 is above the newest
// listed, 1, which is found before its hash is compared. The last two rows have a valid origin and
// fail on the adjustment.
test.each<[string, Partial<Crew>, object]>([
  ["of another format", { origin: { release: { ...release, id: "studio" } } }, unknown],
  ["of a later release", { origin: { release: { ...release, version: 2 } } }, newer],
  ["of another build of the release", { origin: { release: { ...release, hash: "0" } } }, unknown],
  [
    "with writing that is not here",
    { origin: { release, writing: { version: 1, hash: "0" } } },
    unknown,
  ],
  ["of a newer schema", { schema: 3 }, newer],
  ["with a silent model for lines", { models: { ...base.models, lines: SILENT } }, unfit("lines")],
  ["with too many rules", { rules: Array(9).fill("a") }, { code: "rules_too_long", cap: "count" }],
])("a crew %s is refused", (_, change, refusal) => {
  expect(importing(change)).toEqual(refusal);
});

test("a crew without an origin, or with models that the catalog lacks, is refused", () => {
  const { origin: _, ...crew } = base;
  const file = { format: "series", crew } as const;
  // An import needs a named origin; the release is not guessed from the content, as originOf does
  // for a show's copy.
  expect(importCrew({ file, catalog: releasedCatalog })).toEqual(unknown);
  expect(importing({}, catalog)).toEqual(unfit("text"));
});

test("an imported crew keeps the writing that it kept at an update", () => {
  const second: Crew = { ...first, version: 2, rules: ["New."] };
  const origin = {
    release: { id: first.id, version: 2, hash: crewHash(second, "series") },
    writing: { version: 1, hash: writingHash(first, "series") },
  };
  // The extra mood and the declined version must not come through, so the result is compared with
  // the bare origin.
  const more = { ...origin, writing: { ...origin.writing, mood: "calm" }, declined: 4 };
  const file = { format: "series", crew: { ...first, version: 2, origin: more } } as const;
  // Both versions are needed: the release is looked up as version 2, the kept writing as version
  // 1.
  const releases = { ...CREW_RELEASES, [first.id]: [first, second] };
  const imported = importCrew({ file, catalog: releasedCatalog, releases });
  expect(imported).toMatchObject({ crew: { version: 2, rules: first.rules } });
  // The in check narrows the union; for a refusal it yields false, which fails the comparison.
  expect("crew" in imported && imported.crew.origin).toEqual(origin);
});

test("a released crew is adjusted before any show exists, with models that are offered now", () => {
  const adjustment = { ...adjustmentOf({ copy: base, format: "series" }), sound: false };
  const from = { format: "series", base: first.id, adjustment, catalog: releasedCatalog } as const;
  const made = crewFromMivo(from);
  expect(made).toMatchObject({ resolution: "1080p", crew: { sound: false, origin: base.origin } });
  if ("crew" in made) {
    expect(changedGroups({ copy: made.crew, format: "series" })).toEqual(["sound"]);
  }
  expect(crewFromMivo({ ...from, base: "studio" })).toEqual(unknown);
  // Without a catalog no model counts as offered, so the crew is refused rather than made
  // unchecked.
  expect(crewFromMivo({ ...from, catalog: undefined })).toEqual(unfit("text"));
});

test("a long name is never cut within a character", () => {
  // The emoji takes two UTF-16 units, so the name has 81. A cut after 80 would leave half of it;
  // the whole emoji goes and 79 letters remain.
  expect(cleanName(`${"a".repeat(79)}😀`)).toBe("a".repeat(79));
});
