import { expect, test } from "vitest";
import type { ShowIntent } from "../../../shared/intents.ts";
import { productionFile } from "../paths.ts";
import { createRevs } from "../revisions.ts";
import { changed } from "./changed.ts";
import { film, series } from "./commands.fixture.ts";
import { requireProduction } from "./lookUps.ts";
import { putProduction } from "./putRecords.ts";
import { stale } from "./stale.ts";

const cue = (expected: string): ShowIntent => ({
  type: "editShowScene",
  productionId: "prod_film",
  sceneId: "seq_quay",
  patch: { music: "rain" },
  expect: { music: expected },
});

const brief = (idea: string | null): ShowIntent => ({
  type: "editBrief",
  productionId: "prod_film",
  patch: { idea: "Another", budgetUsd: 3 },
  expect: { idea, budgetUsd: null },
});

const removal = (productionId: string): ShowIntent => ({
  type: "removeShowShot",
  productionId,
  shotId: "shot_a",
});

const findings: ShowIntent = {
  type: "landWatch",
  productionId: "prod_film",
  runId: "run_1",
  at: "",
  shots: [],
};

test.each([
  ["any edit of a record that was written since", removal("prod_film"), true],
  ["an edit of another record", removal("prod_one"), false],
  ["a scene's cue as the creator saw it", cue(" low strings "), false],
  ["a scene's cue that reads otherwise now", cue("thunder"), true],
  ["brief fields as the creator saw them", brief("A bell"), false],
  ["a brief field that reads otherwise now", brief(null), true],
  ["the desk's own change", findings, false],
])("%s", (_, intent, is) => {
  const revs = createRevs(1);
  revs.touch(productionFile("prod_film"), 6);
  expect(stale(intent, film(), revs, 5)).toBe(is);
  expect(stale(intent, film(), revs, 6)).toBe(false);
});

test("an Undo holds while its records stand as the change left them, and not over a damaged one", () => {
  const folder = series();
  const { inverse } = folder.run(
    (state, _, context) =>
      changed(state, [
        putProduction({ ...requireProduction(state, "prod_one"), title: "Renamed" }, context),
      ]),
    { type: "acceptPlan" },
  );
  if (!inverse) throw new Error("no Undo");
  const revs = createRevs(9);
  expect(stale(inverse, folder, revs, 5)).toBe(false);
  folder.files.set(productionFile("prod_one"), "{");
  expect(stale(inverse, folder, revs, 5)).toBe(true);
  expect(stale(inverse, series(), revs, 5)).toBe(true);
});
