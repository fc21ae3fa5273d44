/*
 * Checks `parseEnvelope` from the outside: each value goes in whole, and the result is either that
 * value or null. Small helpers build an intent and wrap it with a revision and a folder that fit,
 * so that a refusal comes from what the row changed.
 */
import { expect, test } from "vitest";
import { parseEnvelope } from "./intentRules.ts";

/**
 * `members` is spread last, so a row can replace `rev` or `folder`, or add a member that the
 * closed envelope has no rule for.
 */
const sent = (intent: unknown, members: object = {}) => ({
  intent,
  rev: 3,
  folder: "prj_1",
  ...members,
});
const accept = { type: "acceptPlan" };
/**
 * Lacks `takeId` on purpose: null empties the slot and is accepted, while leaving the member out
 * is refused.
 */
const pick = { type: "pickForShot", productionId: "prod_1", shotId: "any text", slot: "clip" };
const crew = { type: "setShowCrew", expect: "", from: 1 };
const brief = (patch: object) => ({ type: "editBrief", productionId: "prod_1", patch, expect: {} });

const cue = (patch: string, expect: string) => ({
  type: "editShowScene",
  productionId: "prod_1",
  sceneId: "seq_1",
  patch: { music: patch },
  expect: { music: expect },
});
/**
 * Five characters 25,000 times make 125,000, too long for a cue in `patch` but accepted in
 * `expect`.
 */
const long = "rain ".repeat(25_000);

test("an envelope that fits goes on as it came", () => {
  // The key is there with the value undefined, and `toBe` demands the same object back, not a
  // copy.
  const value = sent({ type: "editShow", patch: { seasonSize: undefined } });
  expect(parseEnvelope(value)).toBe(value);
});

test.each([
  ["an empty slot", sent({ ...pick, takeId: null }), true],
  ["no take at all", sent(pick), false],
  ["a take of no form", sent({ ...pick, takeId: "../gen" }), false],
  ["a crew that ships with the desk", sent({ ...crew, crew: "festival" }), true],
  ["a crew of one's own", sent({ ...crew, crew: "crew_0123456789ab" }), true],
  ["a crew that nobody knows", sent({ ...crew, crew: "constructor" }), false],
  ["a brief without its idea", sent(brief({ idea: null })), true],
  ["a brief without its audience", sent(brief({ audience: null })), false],
  ["a scene's cue in place of one that is long", sent(cue("rain", long)), true],
  ["a long cue", sent(cue(long, "")), false],
  ["a member more in the intent", sent({ ...accept, at: "" }), false],
  ["a member more beside it", sent(accept, { force: true }), false],
  [
    "a change that only main makes",
    sent({ type: "landRecap", runId: "run_1", storySoFar: "" }),
    false,
  ],
  ["a type of every object", sent({ type: "constructor" }), false],
  ["a revision before the first", sent(accept, { rev: -1 }), false],
  ["half a revision", sent(accept, { rev: 2.5 }), false],
  ["too long a folder", sent(accept, { folder: "f".repeat(201) }), false],
  ["nothing", undefined, false],
])("%s", (_, value, accepted) => {
  expect(parseEnvelope(value) !== null).toBe(accepted);
});
