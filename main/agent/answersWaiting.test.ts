import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import type { Draft } from "../../shared/records.ts";
import { draft } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { createRescue, restoreRescued } from "./answersWaiting.ts";

function desk() {
  const folder = mkdtempSync(join(tmpdir(), "mivo-waiting-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const root = join(folder, "Show");
  mkdirSync(root);
  writeFileSync(join(root, "mivo.json"), "{}");
  const profile = join(folder, "profile");
  const rescue = createRescue(profile);
  return { root, profile, waiting: join(profile, "answers-waiting"), rescue };
}

test("waiting answers go back into their folder, save those that go on or are settled there", () => {
  const { root, waiting, rescue } = desk();
  const store = new ProjectStore(root);
  const answer = (id: string): Draft => ({ ...draft(id, "episode"), productionId: "prod_one" });
  for (const id of ["run_back", "run_live", "run_settled", "run_damaged"]) {
    rescue.save(root, { ...answer(id), text: "first" });
    rescue.save(`${root}/.`, answer(id));
  }
  rescue.save(join(root, "other"), answer("run_other"));
  writeFileSync(join(waiting, "run_torn.json"), '{"root":');
  const settled: Draft = { ...answer("run_settled"), settled: { as: "kept", at: "2026-01-02" } };
  store.saveDraft(settled);
  store.saveDraft({ ...answer("run_back"), status: "streaming", text: "" });
  const damaged = join(root, "productions/prod_one/drafts/run_damaged.json");
  writeFileSync(damaged, "{");

  expect(statSync(join(waiting, "run_back.json")).mode & 0o777).toBe(0o600);
  expect(restoreRescued(store, rescue, ["run_live"])).toBe(1);
  expect(store.draft("run_back")).toEqual(answer("run_back"));
  expect(store.draft("run_settled")).toEqual(settled);
  expect(readdirSync(waiting).sort()).toEqual([
    "run_damaged.json",
    "run_live.json",
    "run_other.json",
    "run_torn.json",
  ]);

  rmSync(damaged);
  expect(restoreRescued(store, rescue, [])).toBe(2);
});

test("a waiting answer follows its folder to a new name, and not into a copy or another show", () => {
  const { root, rescue } = desk();
  new ProjectStore(root).saveDraft({ ...draft("run_1", "show"), status: "streaming", text: "" });
  rescue.save(root, draft("run_1", "show"));
  const [copy, renamed] = [`${root} copy`, `${root} renamed`];
  cpSync(root, copy, { recursive: true });
  expect(restoreRescued(new ProjectStore(copy), rescue, [])).toBe(0);
  renameSync(root, renamed);
  const channel = { name: "", tagline: "", audience: "", promise: "", voice: "", destinations: [] };
  expect(restoreRescued(ProjectStore.create(root, channel), rescue, [])).toBe(0);
  const store = new ProjectStore(renamed);
  expect(restoreRescued(store, rescue, [])).toBe(1);
  expect(store.draft("run_1")).toEqual(draft("run_1", "show"));
});

test("an answer that no disk takes is held until one does, and told of before a quit", () => {
  const { root, waiting, profile, rescue } = desk();
  const store = new ProjectStore(root);
  const [early, late] = [draft("run_1", "show"), draft("run_2", "show")];
  rescue.save(root, { ...early, text: "first" });
  rmSync(waiting, { recursive: true });
  writeFileSync(waiting, "");
  for (const answer of [early, late]) expect(() => rescue.save(root, answer)).toThrow();
  expect([rescue.unsaved(), rescue.forFolder(root)]).toEqual([2, [early, late]]);
  store.saveDraft(early);
  rescue.clear(early.id);
  expect([rescue.unsaved(), rescue.forFolder(root)]).toEqual([1, [late]]);

  rmSync(waiting);
  expect(rescue.unsaved()).toBe(0);
  expect(createRescue(profile).forFolder(root)).toEqual([late]);
});

test("an id that would lead elsewhere is refused", () => {
  const { root, waiting, rescue } = desk();
  expect(() => rescue.save(root, draft("../run_1", "show"))).toThrow("unsafe draft id");
  rescue.clear("../run_1");
  expect([existsSync(waiting), rescue.forFolder(root)]).toEqual([false, []]);
});
