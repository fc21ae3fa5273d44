/*
 * Tries the record rules against single values, each row naming a rule, a value and the verdict
 * expected of `fits`. The base records fit as they stand, and rows spread them and change a
 * member, so that the verdict hangs on that change.
 */
import { expect, test } from "vitest";
import { closed, fits, type Rule } from "../rules.ts";
import { crewAdjustment, crewCopy, restoredRecords, shotPatch, showFields } from "./schemas.ts";

const crew = {
  id: "studio",
  version: 1,
  models: { text: "", image: "m", video: "m", references: "" },
  sound: true,
  rules: [],
};
/**
 * Sits right at the limit with eight rules of 2,000 characters. The row with nine uses empty ones,
 * so only the count can fail. Roles without a model are null, because leaving one undefined is
 * refused.
 */
const adjustment = {
  models: { text: "m", image: "m", references: null, video: "m", lines: null, wides: null },
  sound: true,
  rules: Array(8).fill("r".repeat(2000)),
};
const edited = (members: object) => ({ edit: members });

// `crewAdjustment` is a bare set of members, so its rows wrap it in `closed` first. Where a member
// is taken away, the verdict shows which rule it has: `maybe` accepts undefined, as for `line`,
// and `ifGiven` refuses it, as for `description`.
test.each<[string, Rule, unknown, boolean]>([
  ["an Undo of any record", restoredRecords, { characters: [{ id: "char_1", record: {} }] }, true],
  ["an Undo to a folder without a show", restoredRecords, { show: null }, true],
  ["an Undo that leaves the show alone", restoredRecords, {}, true],
  ["an Undo to a list", restoredRecords, { show: [] }, false],

  ["a crew of a newer desk", crewCopy, { ...crew, mood: "calm", starts: { pet: "cat" } }, true],
  ["a crew without a clip model", crewCopy, { ...crew, models: { text: "m", image: "m" } }, false],
  ["a crew that cuts too fast", crewCopy, { ...crew, averageShotSec: 0.4 }, false],

  ["eight long rules", closed(crewAdjustment), adjustment, true],
  ["nine rules", closed(crewAdjustment), { ...adjustment, rules: Array(9).fill("") }, false],
  [
    "a role left out",
    closed(crewAdjustment),
    { ...adjustment, models: { ...adjustment.models, references: undefined } },
    false,
  ],

  ["a line taken away", shotPatch, { line: undefined, model: undefined }, true],
  ["a description taken away", shotPatch, { description: undefined }, false],
  ["a title taken away", showFields, { title: undefined }, false],
  ["a style note taken away", showFields, { styleNote: undefined }, true],
  ["a model", shotPatch, { model: "openrouter:google/veo-3.1" }, true],
  ["a model with a colon and a version", shotPatch, { model: "runware:a:b@2.5" }, true],
  ["a model without an id", shotPatch, { model: "openrouter:" }, false],
  ["a provider in capitals", shotPatch, { model: "OpenRouter:a/b" }, false],
  ["twice the speed", shotPatch, edited({ speed: { rate: 2 } }), true],
  ["four times the speed", shotPatch, edited({ speed: { rate: 4 } }), false],
  ["half a frame", shotPatch, edited({ holdFrames: 2.5 }), false],
  ["more than all of the sound", shotPatch, edited({ ownSound: 1.01 }), false],
])("%s", (_, rule, value, verdict) => {
  expect(fits(rule, value)).toBe(verdict);
});
