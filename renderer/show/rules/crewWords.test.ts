/*
 * Checks the sentences the creator reads about crews, using the app's own translate and a catalog
 * fixture, so rewording one of them fails here too. The crews start as copies from newShowCrew and
 * are altered by spreading, which keeps each expected change traceable to the members set in the
 * case.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { CREW_RELEASES } from "../../../shared/crews/crews.ts";
import { withTestReleases } from "../../../shared/crews/offers.ts";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import type { Crew, FormatId } from "../../../shared/records.ts";
import { translate } from "../../app/words.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import {
  crewChoiceWords,
  groupValueWords,
  ownCrewBlurb,
  ownCrewTitles,
  releaseNotesText,
} from "./crewWords.ts";

/**
 * The members come last, so they can replace the id and the name too. An empty savedAt sorts
 * before any date.
 */
const own = (id: string, format: FormatId, members: Partial<Crew> = {}, savedAt = "") => ({
  kind: "mivo-crew" as const,
  format,
  crew: { ...newShowCrew(format), id, name: "Night", ...members },
  savedAt,
  rev: 1,
});

test("crews of one name are numbered within their format, the oldest first", () => {
  // The dated files stand newest first, so only sorting gives a (09:00) the bare name and b
  // (10:00) the number 2. The series crew c counts apart, and d has no name and falls back to its
  // id.
  const files: OwnCrewFile[] = [
    own("c", "series", {}, "2026-03-14T11:00:00.000Z"),
    own("b", "vertical", {}, "2026-03-14T10:00:00.000Z"),
    own("a", "vertical", {}, "2026-03-14T09:00:00.000Z"),
    own("d", "vertical", { name: "" }),
  ];
  expect(Object.fromEntries(ownCrewTitles(files))).toEqual({
    a: "Night",
    b: "Night 2",
    c: "Night",
    d: "d",
  });
});

const festival = newShowCrew("film");
const bedtime = newShowCrew("film", "bedtime");

// A resolution is not counted as a change, and is told only where it differs from the release's:
// sound and rules make 2 changes for Festival, while Bedtime story already has 720p and leaves it
// out.
test.each([
  [festival, "Based on Festival, as Mivo made it."],
  [
    { ...festival, sound: false, rules: ["No rain."], starts: { resolution: "720p" as const } },
    "Based on Festival, at 720p: 2 changes.",
  ],
  [
    { ...festival, starts: { resolution: "720p" as const } },
    "Based on Festival as Mivo made it, at 720p.",
  ],
  [
    { ...bedtime, starts: { resolution: "720p" as const }, sound: false },
    "Based on Bedtime story: 1 change.",
  ],
])("a crew of one's own says how far it went from Mivo's", (crew, blurb) => {
  // The spread brings the release's id along, so "a" is set again after it; the name in the blurb
  // comes from the crew's origin.
  expect(ownCrewBlurb(translate, own("a", "film", { ...crew, id: "a" }))).toBe(blurb);
});

test("a crew of one's own is told at the resolution of the show that it is for", () => {
  const file = own("a", "film", { ...festival, id: "a" });
  expect(ownCrewBlurb(translate, file, "720p")).toBe("Based on Festival as Mivo made it, at 720p.");
});

// An empty value means that the group inherits. Video has no words for that, so it reads as
// nothing.
test.each([
  ["sound", "on", "on"],
  ["wides", "", "as the clips"],
  ["references", "", "as the pictures"],
  ["video", "", ""],
  ["video", "openrouter:alibaba/wan-3.0", "Wan 3.0"],
] as const)("%s set to %j reads %j", (group, value, words) => {
  expect(groupValueWords(translate, catalog, group, value)).toBe(words);
});

test("a question of an update has two answers", () => {
  // The two "{}" never reach the result, because writing is answered before any value is put into
  // words.
  const wides = { group: "wides", yours: "openrouter:alibaba/wan-3.0", theirs: "" } as const;
  const writing = { group: "writing", yours: "{}", theirs: "{}" } as const;
  const words = [wides, writing].flatMap((ask) =>
    (["yours", "theirs"] as const).map((side) =>
      crewChoiceWords(translate, catalog, ask, side, "Studio"),
    ),
  );
  expect(words).toEqual([
    "Keep yours: Wan 3.0",
    "Use Studio’s: as the clips",
    "Keep your writing",
    "Use Studio’s writing",
  ]);
});

test("only a test release has notes", () => {
  // The first release is the very object in CREW_RELEASES and stays without notes; the added one
  // is not found there.
  const releases = withTestReleases(CREW_RELEASES);
  const notes = releases.studio?.map((release) => releaseNotesText(translate, release, releases));
  expect(notes).toEqual(["", expect.stringMatching("^A test version")]);
});
