/*
 * Checks which pictures count as a show's designs, when they need a new verdict, and which takes
 * are held until there is one. One show and one cast serve all the tests. Variants are spread
 * copies, so the shared show stays without a verdict throughout.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../crews/copies.ts";
import type { Character, Show, TakeKind, TakeLinks } from "../records.ts";
import { heldForCheck, originalityOf, originalitySources, waitsForCheck } from "./originality.ts";

const person = (id: string, images: string[], members: Partial<Character> = {}): Character => ({
  id,
  name: id,
  role: "",
  look: "",
  personality: "",
  images,
  status: "approved",
  by: "agent",
  tags: [],
  createdAt: "",
  updatedAt: "",
  ...members,
});

const show: Show = {
  format: "series",
  title: "Harbour",
  logline: "",
  idea: "",
  style: "painted",
  language: "en",
  targetSec: 60,
  plan: [],
  places: [
    { id: "place_quay", name: "Quay", look: "", picture: "quay.png" },
    { id: "place_sea", name: "Sea", look: "" },
  ],
  resolution: "720p",
  look: "look.png",
  crew: newShowCrew("series"),
};

/**
 * The first image is the portrait, the second the body. The empty one of `char_c` leaves only a
 * body, and the last two are out as retired and as a real person.
 */
const cast = [
  person("char_a", ["a.png"]),
  person("char_b", ["b.png", "b-body.png"]),
  person("char_c", ["", "c-body.png"]),
  person("char_gone", ["gone.png"], { status: "retired" }),
  person("char_real", ["real.png"], { realPerson: true }),
];

test("the design pictures are the look, the cast that is invented and in use, and the places", () => {
  expect(originalitySources(show, cast).map(({ key }) => key)).toEqual([
    "look",
    "portrait:char_a",
    "portrait:char_b",
    "body:char_b",
    "body:char_c",
    "place:place_quay",
  ]);
});

test("a show waits for the check until its pictures of today have a verdict", () => {
  const of = originalityOf(show, cast) ?? "";
  const verdict: Show = { ...show, originality: { at: "", of, findings: [] } };
  // A new path for one portrait changes the fingerprint, so the old verdict no longer counts.
  const redrawn = [person("char_a", ["a2.png"]), ...cast.slice(1)];
  const { crew: _, ...beforeCrews } = show;
  const undrawn: Show = { ...show, places: [] };
  delete undrawn.look;
  expect(heldForCheck(show, cast)).toBe(true);
  expect(heldForCheck(verdict, cast)).toBe(false);
  expect(heldForCheck(verdict, redrawn)).toBe(true);
  // Without pictures there is no fingerprint, and a missing one never counts as current.
  expect(heldForCheck(undrawn, [])).toBe(true);
  expect(heldForCheck(beforeCrews, cast)).toBe(false);
});

test.each<[TakeLinks | undefined, boolean, TakeKind?]>([
  [{ role: "look" }, false],
  [{ role: "look", characterId: "char_a" }, true],
  [{ role: "portrait", characterId: "char_a" }, false],
  [{ role: "body", characterId: "char_unknown" }, true],
  [{ role: "body", characterId: "char_a", shotId: "shot_1" }, true],
  [{ role: "place", placeId: "place_sea" }, false],
  [{ role: "place", placeId: "place_sea", characterId: "char_a" }, true],
  [{ role: "picture", productionId: "prod_1", shotId: "shot_1" }, true],
  [{ role: "clip", productionId: "prod_1", shotId: "shot_1" }, false, "video"],
  [undefined, true],
])("a picture for %j waits for the check: %s", (links, waits, kind = "image") => {
  const request = { kind, modelKey: "", prompt: "", presets: {}, params: {}, references: [] };
  // The show has no verdict, so the outcome rests on kind and links: a video never waits, an image
  // does unless its links name a design. The role alone is not enough, as `look` with a character
  // shows.
  expect(waitsForCheck(show, cast, { ...request, ...(links && { links }) })).toBe(waits);
});
