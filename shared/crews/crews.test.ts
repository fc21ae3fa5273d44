/*
 * Pins how crews are identified, read and chosen. Hashes of the released crews are compared with
 * fixed values, and altered copies show which fields each kind of hash covers. Other cases read
 * absent, old or damaged copies, which must yield a usable crew instead of throwing. The last ones
 * follow a crew into use: which one a format or an episode gets, and how its schema affects the
 * drawing direction.
 */
import { expect, test } from "vitest";
import type { Crew, FormatId, Production, Show } from "../records.ts";
import { copy } from "../values.ts";
import { newShowCrew, offersCrew, showFor, textModelOf, writingBasis } from "./copies.ts";
import { CREW_RELEASES, DEFAULT_MODELS, FORMAT_CREWS } from "./crews.ts";
import { styleDirection } from "./direction.ts";
import { crewHash, crewStamp, makesHash, writingHash } from "./hashes.ts";
import { crewOf } from "./reading.ts";
import { VERTICAL_CRAFT } from "./texts.ts";

const show = (format: FormatId, more: Partial<Show> = {}): Show => ({
  format,
  title: "",
  logline: "",
  idea: "",
  style: "anime",
  language: "en",
  targetSec: 75,
  plan: [],
  places: [],
  resolution: "720p",
  ...more,
});

test("the released crews make what shows, episodes and crew files were stamped with", () => {
  // The hash depends on the format as well as the crew, so each crew is hashed under the format
  // that lists it.
  const prints = Object.entries(FORMAT_CREWS).flatMap(([format, crews]) =>
    crews.map((crew) => [crew.id, crewHash(crew, format as FormatId)]),
  );
  // Copies carry these hashes in their origin. Editing a release in place changes its hash, and
  // copies already made from it would no longer find it as their base.
  expect(Object.fromEntries(prints)).toEqual({
    "ai-festival": "c82a4ddc2b71b810",
    bedtime: "cdf3190ab64c82a8",
    comedy: "b6c3d02667c145c8",
    express: "d0cf6b07decbb70f",
    festival: "a6ef2f3cefb12b8c",
    "prime-time": "60b5ebdcad28cd6e",
    studio: "05e833c9e6a18375",
    webisode: "991cef238eb8a853",
  });
  // Arrays are compared in order, so the releases must be keyed in the same sequence as the
  // formats list their crews.
  expect(Object.keys(CREW_RELEASES)).toEqual(prints.map(([id]) => id));
});

test("a show from before crews reads as the legacy crew", () => {
  expect(crewOf(show("film"))).toMatchObject({
    saved: false,
    id: "legacy",
    schema: 0,
    models: { image: DEFAULT_MODELS.image },
    sound: false,
    rules: [],
    shotLengths: VERTICAL_CRAFT.shotLengths,
    cut: { toPlan: false, card: false },
    handle: false,
    wording: "episode",
    lips: "lips-model",
    lettering: "lettering-model",
    framing: "over",
    shots: "plain",
  });
});

test("a copy below schema 2 keeps its craft only in a film", () => {
  // A copy with no schema field reads as schema 1.
  const { schema: _, ...old } = newShowCrew("series");
  expect(crewOf({ format: "series", crew: old })).toMatchObject({
    schema: 1,
    rules: [],
    structure: undefined,
    averageShotSec: undefined,
    shotLengths: VERTICAL_CRAFT.shotLengths,
    music: "under",
    cut: { toPlan: false, card: false },
    handle: true,
    framing: "over",
    shots: "plain",
  });
  // The same copy in a film keeps its structure and directed shots, so the format decides as much
  // as the schema does.
  expect(crewOf({ format: "film", crew: old })).toMatchObject({
    schema: 1,
    structure: old.structure,
    cut: { toPlan: true, card: true },
    framing: "face",
    shots: "directed",
  });
});

test("a damaged copy still reads and has its prints", () => {
  // `models` is a string and `rules` is absent: reading must replace the first with the defaults
  // and the second with an empty list.
  const damaged: Crew = JSON.parse('{"id":"studio","version":1,"schema":2,"models":"none"}');
  expect(crewOf({ format: "vertical", crew: damaged })).toMatchObject({
    models: { video: DEFAULT_MODELS.video },
    rules: [],
  });
  expect(crewHash(damaged, "vertical")).toMatch(/^[0-9a-f]{16}$/);
  expect(textModelOf({ crew: JSON.parse("{}") })).toBe(DEFAULT_MODELS.text);
  // A null crew reads just like a show that has none.
  expect(crewOf({ format: "film", crew: JSON.parse("null") })).toEqual(crewOf({ format: "film" }));
});

test("the prints of a crew follow what it makes, whatever it is called", () => {
  const crew = newShowCrew("film", "comedy");
  // Gives three answers, in the order crew, makes, writing: whether each hash still equals that of
  // the untouched crew.
  const prints = (of: Crew) =>
    [crewHash, makesHash, writingHash].map((print) => print(of, "film") === print(crew, "film"));
  const renamed: Crew = { ...copy(crew), id: "crew_mine", name: "Mine", version: 7 };
  delete renamed.origin;
  // The style note under `starts` is outside all three hashes, whereas the target length, changed
  // further down, is part of the crew hash.
  renamed.starts = { ...crew.starts, styleNote: "dusty" };
  expect(prints(renamed)).toEqual([true, true, true]);
  // The stamp, unlike the hashes, does tell the renamed crew from the original.
  expect(crewStamp(show("film", { crew: renamed }))).not.toBe(crewStamp(show("film", { crew })));

  expect(prints({ ...crew, starts: { ...crew.starts, targetSec: 91 } })).toEqual([
    false,
    true,
    true,
  ]);
  // Sound alters what is made but not the writing, so the writing hash alone holds. Rules, emptied
  // next, count in all three.
  expect(prints({ ...crew, sound: false })).toEqual([false, false, true]);
  expect(prints({ ...crew, rules: [] })).toEqual([false, false, false]);

  const { starts: _, ...without } = crew;
  // An empty `starts` and an absent one are different crews to the hash.
  expect(crewHash({ ...without, starts: {} }, "film")).not.toBe(crewHash(without, "film"));
});

test("a crew that names no clip model makes what one with the default model makes", () => {
  const crew = newShowCrew("vertical");
  const { video: _, ...others } = crew.models;
  // Parsing from JSON gives a crew without a clip model, as a saved file might hold. The default
  // must be filled in before hashing for the two to agree.
  const silent: Crew = JSON.parse(JSON.stringify({ ...crew, models: others }));
  const spoken = { ...crew, models: { ...others, video: DEFAULT_MODELS.video } };
  expect(makesHash(silent, "vertical")).toBe(makesHash(spoken, "vertical"));
});

test("a format takes its own crews only, its first one for any other", () => {
  expect(offersCrew("film", "studio")).toBe(false);
  // "studio" belongs to another format, so the film falls back to the first crew in its own list.
  expect(newShowCrew("film", "studio")).toEqual(newShowCrew("film", "festival"));
  expect(newShowCrew("film").origin).toEqual({
    release: { id: "festival", version: 1, hash: crewHash(FORMAT_CREWS.film[0], "film") },
  });
});

test("an episode is written with its own crew, a film with its show's", () => {
  const episode = { episode: 2, crew: newShowCrew("vertical", "express") } as Production;
  const vertical = show("vertical", {
    crew: newShowCrew("vertical"),
    models: { text: "openrouter:a/b" },
  });
  const task = { task: "episode", n: 2 } as const;
  // The two halves come from different places: the show's own text model goes before any crew's,
  // while the hash is that of episode 2's crew, not the show's.
  expect(writingBasis(vertical, [episode], task)).toBe(
    `openrouter:a/b·${makesHash(newShowCrew("vertical", "express"), "vertical")}`,
  );
  // With no show the default writer is named and the part after the dot stays empty.
  expect(writingBasis(undefined, [], task)).toBe(`${DEFAULT_MODELS.text}·`);
  const film = show("film", { crew: newShowCrew("film") });
  // The very same show object comes back, although the production carries a crew.
  expect(showFor(film, episode)).toBe(film);
});

test("a look is drawn in the show's own design from crews of schema 2 on", () => {
  const crew = newShowCrew("vertical");
  expect(styleDirection(show("vertical", { crew }))).toContain("the show's own line");
  expect(styleDirection(show("vertical", { crew: { ...crew, schema: 1 } }))).toContain(
    "anime feature",
  );
  expect(styleDirection(show("vertical", { crew, style: "noir" }))).toContain("film noir");
  // "constructor" is a name that plain objects inherit. A lookup that doesn't keep to own keys
  // would find a function here instead of no style.
  const handMade: Show = { ...show("vertical"), ...JSON.parse('{"style":"constructor"}') };
  expect(styleDirection(handMade)).toBe("");
});
