/*
 * Checks the limits that stand beside a folder's own budget: the ceiling of an episode, and the
 * desk's ceiling over the folders it opened. The tables run on plain values, among them
 * effectiveBudget, which joins an allowance to a budget. The last test works on real temporary
 * folders, because the desk's ceiling reads project files and ledgers from disk at every question.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, onTestFinished, test } from "vitest";
import { series, take } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { PROJECT_FILE } from "../store/paths.ts";
import { ProjectStore } from "../store/store.ts";
import { effectiveBudget } from "./budget.ts";
import { createCeiling, pastCeiling } from "./ceilings.ts";

const [episode] = series().productions();
if (!episode) throw new Error("a series without an episode");
/**
 * Without an amount the brief stays as the fixture has it. The episode "free" relies on that brief
 * having no budget of its own.
 */
const withCeiling = (id: string, budgetUsd?: number) => ({
  ...episode,
  id,
  brief: { ...episode.brief, ...(budgetUsd !== undefined && { budgetUsd }) },
});
const productions = [withCeiling("one", 5), withCeiling("two", 1), withCeiling("free")];
const ask = (productionId: string | undefined, usd?: number) => ({ productionId, usd });

test.each([
  ["three takes too many", [ask("one", 0.3), ask("one", 0.3), ask("one", 0.3)], "one"],
  ["two that fit", [ask("one", 0.3), ask("one", 0.3)], undefined],
  ["a sum at the ceiling", [ask("one", 0.7), ask("one", 0.1)], undefined],
  ["two episodes past theirs", [ask("free", 9), ask("two", 2), ask("one", 9)], "two"],
  ["no ceiling and no episode", [ask("free", 99), ask("gone", 99), ask(undefined, 99)], undefined],
  ["no amount", [ask("one")], undefined],
])("%s", (_, asks, past) => {
  expect(pastCeiling(productions, { one: 4.2 }, asks)?.productionId).toBe(past);
});

// An own budget that is no number counts as none, but an allowance that is not finite counts as
// zero: what the desk can't tell must not open the purse.
test.each([
  [10, undefined, 10],
  [undefined, undefined, undefined],
  [Number.NaN, undefined, undefined],
  [10, 8, 8],
  [10, 12, 10],
  [undefined, 8, 8],
  [10, -1, 0],
  [10, Number.POSITIVE_INFINITY, 0],
])("a budget of %s with an allowance of %s is %s", (own, allowance, budget) => {
  expect(effectiveBudget(own, allowance)).toBe(budget);
});

test("what the other projects spent lowers what one may spend", async () => {
  const folder = (members: { sample?: true } = {}): string => {
    const root = mkdtempSync(join(tmpdir(), "mivo-ceiling-"));
    onTestFinished(() => rmSync(root, { recursive: true, force: true }));
    writeFolder(root, series());
    const store = new ProjectStore(root);
    store.saveFile(members);
    // Dear enough that two such folders pass the ceiling of 20. If the sample counted too, the
    // allowance would be 0 and not what the one other folder leaves.
    store.saveGeneration(take("gen_dear", { costUsd: 11.7, costSource: "provider" }));
    return root;
  };
  const [here, other, sample] = [folder(), folder(), folder({ sample: true })];
  const ceiling = createCeiling(20);
  for (const root of [here, other, sample]) ceiling.note(root);
  const spent = new ProjectStore(other).state().spend.totalUsd;
  expect(spent).toBeGreaterThan(11);
  expect(ceiling.allowance(here)).toBe(20 - spent);
  // This ceiling has noted no folder, so its whole amount is left.
  expect(createCeiling(5).allowance(here)).toBe(5);

  await nextTurn();
  // A broken journal makes the other folder's spend unknown. Reading it throws, and the allowance
  // falls to nothing.
  writeFileSync(join(other, "journal.jsonl"), "{\n");
  expect(ceiling.allowance(here)).toBe(0);
  // Without its project file the folder is dropped before its ledger is read, so the broken
  // journal no longer matters.
  rmSync(join(other, PROJECT_FILE));
  expect(ceiling.allowance(here)).toBe(20);
});
