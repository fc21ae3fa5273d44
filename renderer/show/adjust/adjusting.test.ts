/*
 * Checks the logic behind the adjusting dialog without rendering it. Targets built from fixtures
 * are read with `readTarget`, edits start from `startOf`, and `adjust` turns both into what the
 * assertions look at: whether something changed, what refuses it and which role's model is gone.
 * Other cases cover the wording for each kind of target and the key that tells one state of a show
 * from another.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import { CREW_RELEASES } from "../../../shared/crews/crews.ts";
import type { FormatId, Show, ShowModels } from "../../../shared/records.ts";
import { patched } from "../../../shared/values.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { translate } from "../../app/words.ts";
import { production, show } from "../../takes/takes.fixture.ts";
import { adjust, backToRelease, readTarget, startOf } from "./adjusting.ts";
import { catalog } from "./models.fixture.ts";
import { type AdjustTarget, adjustTargetKey } from "./target.ts";
import { confirmWords, scopeWords } from "./words.ts";

/**
 * `written` becomes the number of productions in the folder, set against a season of 5. `members`
 * is spread last, so a case can override any field of the show, the season size included.
 */
const showTarget = (
  format: FormatId,
  written: number,
  members: Partial<Show> = {},
): Extract<AdjustTarget, { kind: "show" }> => ({
  kind: "show",
  show: show({ seasonSize: 5, ...members }, format),
  project: folderView({ productions: Array.from({ length: written }, () => production([])) }),
});
/**
 * Reads without a catalog; the last test calls `readTarget` itself because it needs to pass one.
 */
const read = (target: AdjustTarget) => readTarget(target, CREW_RELEASES);
const fresh = (format: FormatId) =>
  ({ kind: "new", format, crew: "", starts: { targetSec: 75, style: "noir" } }) as const;
const own = {
  kind: "own",
  file: { kind: "mivo-crew", format: "film", crew: newShowCrew("film"), savedAt: "", rev: 1 },
} as const;

// Each row holds a target, the scope sentence and the two button texts. With 2 of 5 episodes
// written, a change starts at episode 3; with all 5 written none is left to change, so the only
// offer is to save the crew.
test.each([
  [
    showTarget("vertical", 0),
    /none is written yet/,
    ["Use for every episode", "Save and use for every episode"],
  ],
  [
    showTarget("vertical", 1),
    /episode 2 onward. Episode 1 keeps/,
    ["Use from episode 2", "Save and use from episode 2"],
  ],
  [
    showTarget("series", 2),
    /Episodes 1 and 2 keep/,
    ["Use from episode 3", "Save and use from episode 3"],
  ],
  [
    showTarget("series", 4),
    /episode 5 onward. Episodes 1 to 4 keep/,
    ["Use from episode 5", "Save and use from episode 5"],
  ],
  [
    showTarget("series", 5),
    /^Every episode is written/,
    ["Save as a crew of mine", "Save as a crew of mine"],
  ],
  [
    showTarget("film", 1),
    /^For what this film makes/,
    ["Use for this film", "Save and use for this film"],
  ],
  [
    fresh("film"),
    /^For this film from its first script/,
    ["Save and use for this film", "Save and use for this film"],
  ],
  [
    fresh("series"),
    /^For every episode of this show/,
    ["Save and use for this show", "Save and use for this show"],
  ],
  [own, /^For the shows you start/, ["Save changes", "Save changes"]],
])("whom a change reaches, and what its press does", (target, scope, presses) => {
  const reading = read(target);
  expect(scopeWords(translate, reading)).toMatch(scope);
  // False comes first, so each pair reads as the words without saving, then with it. Where both
  // entries are equal, saving makes no difference to the button.
  const words = [false, true].map((saves) =>
    confirmWords(translate, reading, { isChanged: true, saves }),
  );
  expect(words).toEqual(presses);
});

test("a show that went on has another key, and one that only saved a take the same", () => {
  const before = showTarget("vertical", 2);
  // Only the first entry should match the key of `before`: it differs in nothing but the project's
  // `rev`. Another written episode, a style note and another crew must each give a key of their
  // own.
  const keys = [
    { ...before, project: { ...before.project, rev: 99 } },
    showTarget("vertical", 3),
    showTarget("vertical", 2, { styleNote: "Rain" }),
    showTarget("vertical", 2, { crew: newShowCrew("vertical", "express") }),
  ].map(adjustTargetKey);
  // Four different keys, one of which equals that of `before`, also prove that the other three
  // differ from it.
  expect(new Set(keys).size).toBe(4);
  expect(keys[0]).toBe(adjustTargetKey(before));
});

test("what is put back counts as no change, and what was never there as none either", () => {
  const reading = read(showTarget("film", 1));
  const start = startOf(reading);
  // Builds edits from the start with just the music plan patched, so any reported change comes
  // from that one field.
  const music = (plan: "under" | undefined) => ({
    ...start,
    adjustment: patched(start.adjustment, { music: plan }),
  });
  // `adjust` compares the edits with a fresh `startOf` by value, so new objects with equal
  // contents count as unchanged. Going back to the release is no change here because this show's
  // crew already matches it.
  const changed = [music("under"), music(undefined), backToRelease(reading)].map(
    (edits) => adjust(reading, edits, catalog).isChanged,
  );
  expect(changed).toEqual([true, false, false]);
});

test("a model that is gone, a role without one and too many rules each hold the press", () => {
  const reading = read(
    showTarget("vertical", 2, { models: { video: "openrouter:minimax/hailuo-3" } }),
  );
  const { adjustment } = startOf(reading);
  // Lays the given members over the starting adjustment and keeps two results: the refusal, and
  // the first role whose model is gone. `clear` defaults to letting go of nothing, so the show's
  // own video model stays in force.
  const tried = (members: Partial<typeof adjustment>, clear: "video"[] = []) => {
    const { refusal, unavailable } = adjust(
      reading,
      { adjustment: { ...adjustment, ...members }, clear },
      catalog,
    );
    return [refusal, unavailable];
  };
  // Only the `lines` role gets a key that the catalog lacks; the others keep their models, so the
  // refusal can name no other role.
  const gone = { ...adjustment.models, lines: "openrouter:gone/clip" };
  // The gone model is refused whether or not the show's own video choice is let go. Nine identical
  // rules still break the count cap, so repeats are not merged first, and `unavailable` stays
  // undefined there because it looks at models alone.
  expect([
    tried({}),
    tried({ models: gone }),
    tried({ models: gone }, ["video"]),
    tried({ models: { ...adjustment.models, text: "" } }),
    tried({ rules: Array(9).fill("No rain.") }),
  ]).toEqual([
    [undefined, undefined],
    [{ code: "model_unfit", role: "lines" }, "lines"],
    [{ code: "model_unfit", role: "lines" }, "lines"],
    [{ code: "model_unfit", role: "text" }, undefined],
    [{ code: "rules_too_long", cap: "count" }, undefined],
  ]);
});

test("no model is called gone before OpenRouter's list was read", () => {
  // The catalog is present but its lists are empty, which differs from passing no catalog: a
  // lookup finds nothing, yet that must not be taken as proof that a model is gone.
  const unread = { ...catalog, text: [], image: [], video: [] };
  const reading = read(showTarget("vertical", 2));
  expect(adjust(reading, startOf(reading), unread).unavailable).toBeUndefined();
  const isClosed = (models: ShowModels) =>
    readTarget(showTarget("series", 5, { models }), CREW_RELEASES, unread).written.isClosed;
  // All 5 episodes are written in both cases. Without choices of its own the show is closed; an
  // image choice that the catalog does not hold keeps it open.
  expect([isClosed({}), isClosed({ image: "runware:gone/still" })]).toEqual([true, false]);
});
