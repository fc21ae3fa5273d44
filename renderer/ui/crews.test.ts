/*
 * Checks when a show's crew counts as adjusted by its creator, and which name a crew goes by. The
 * cases start from a fresh copy of a vertical show's crew and change one thing or two.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../../shared/crews/copies.ts";
import type { Crew } from "../../shared/records.ts";
import { translate } from "../app/words.ts";
import { crewDisplayName, hasAdjustments } from "./crews.ts";

const studio = newShowCrew("vertical");
/**
 * The same crew without its origin, to show that a changed sound alone doesn't make it adjusted.
 */
const { origin: _, ...unstamped } = studio;

// The damaged copy has a null among its rules, which fails isWellFormed, so the answer is false
// before any groups are compared.
test.each([
  ["as it was released", studio, false],
  ["of another sound", { ...studio, sound: false }, true],
  ["of another sound, without its origin", { ...unstamped, sound: false }, false],
  ["of the creator's own", { ...studio, id: "crew_000000000001", sound: false }, false],
  ["named like a member of every object", { ...studio, id: "constructor" }, false],
  ["that was damaged by hand", { ...studio, rules: [null] } as unknown as Crew, false],
  ["that an old show never had", undefined, false],
])("a crew %s was adjusted: %o", (_name, crew, isAdjusted) => {
  expect(hasAdjustments({ format: "vertical", crew })).toBe(isAdjusted);
});

// The three ways to a name, in order: the crew's own, the translated one of an offered crew, and
// at last the bare id.
test.each([
  [{ id: "studio" }, "Studio"],
  [{ id: "crew_000000000001", name: "Night crew" }, "Night crew"],
  [{ id: "festival" }, "festival"],
])("%o is called %s", (crew, name) => {
  expect(crewDisplayName(translate, crew, "vertical")).toBe(name);
});
