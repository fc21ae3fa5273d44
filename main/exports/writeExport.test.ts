/*
 * Runs `writeExport` and `exportStart` against real temporary folders and then looks at what is on
 * disk. The failing cases check two things together: that the promise rejects, and that the target
 * folder is still empty. Each export gets a new store and a new place for hidden folders, so the
 * tests share no state but the constant `FIRST`.
 */
import { mkdirSync, readdirSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { expect, test } from "vitest";
import { tempFolder } from "../desk/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import { createHiddenFolders } from "./hiddenFolder.ts";
import type { ExportPlan, PlannedFile } from "./keptPlan.ts";
import { exportStart, writeExport } from "./writeExport.ts";

const exportTo = (root: string, plan: ExportPlan, into: string) =>
  writeExport(new ProjectStore(root), plan, into, createHiddenFolders(tempFolder()));

/**
 * Written before the file under test, so there is something to clear away. It also makes "a" a
 * file, which is why "a/b" can't be created beneath it.
 */
const FIRST = { path: "a", text: "first" };

test.each<[string, PlannedFile]>([
  ["that can't be written", { path: "a/b", text: "" }],
  ["outside of it", { path: "../b", text: "" }],
])("nothing stays of an export with a file %s", async (_, file) => {
  const into = tempFolder();
  const plan = { name: "Kept", files: [FIRST, file], missing: 0 };
  await expect(exportTo(tempFolder(), plan, into)).rejects.toThrow();
  expect(readdirSync(into)).toEqual([]);
});

test("what is no medium of the project folder any more is counted, and the rest is exported", async () => {
  const [root, into] = [tempFolder(), tempFolder()];
  mkdirSync(join(root, "folder.png"));
  writeFileSync(join(root, "mivo.json"), "{}");
  writeFileSync(join(into, "x.png"), "");
  // In turn: a file that isn't there, a folder with a picture's name, a record that is no medium,
  // and a path that leads out of the root. With `FIRST` that makes five files, of which one is
  // written: 2 + 5 - 1 = 6 missing. No "takes" folder appears, since it is made only once a medium
  // is found.
  const copies = ["gone.png", "folder.png", "mivo.json", join("..", "x.png")];
  const files = [FIRST, ...copies.map((copy, i) => ({ path: `takes/${i}`, copy }))];
  const { path, ...counts } = await exportTo(root, { name: "Kept", files, missing: 2 }, into);
  expect(counts).toEqual({ written: 1, missing: 6 });
  expect(readdirSync(path)).toEqual(["a"]);
});

test("a show that is renamed while its takes are exported is told as moved, and no take as missing", async () => {
  const [root, into] = [join(tempFolder(), "Rain"), tempFolder()];
  mkdirSync(root);
  for (const file of ["mivo.json", "clip.mp4"]) writeFileSync(join(root, file), "{}");
  const files = [FIRST, { path: "takes/1", copy: "clip.mp4" }];
  // Not awaited here, so that the rename happens while the export is still pending.
  const exporting = exportTo(root, { name: "Kept", files, missing: 0 }, into);
  renameSync(root, `${root}, renamed`);
  await expect(exporting).rejects.toThrow(tm("show.exportMoved"));
  expect(readdirSync(into)).toEqual([]);
});

test("the creator is first shown a folder that is there and not in the project's own", () => {
  const [root, documents] = [tempFolder(), tempFolder()];
  const inside = join(root, "media");
  mkdirSync(inside);
  // The first candidate doesn't exist and the second lies in the root, so the third is taken. With
  // no candidate left, the root's parent is the answer.
  expect(exportStart(root, [join(documents, "gone"), inside, documents])).toBe(documents);
  expect(exportStart(root, [inside])).toBe(dirname(root));
});
