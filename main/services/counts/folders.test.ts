/*
 * Builds real project folders in a temporary home and checks which are counted, which are reported
 * missing, and which paths and keys are handed on as known.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { series } from "../../store/commands/commands.fixture.ts";
import { writeFolder } from "../../store/desk.fixture.ts";
import { countedFolders } from "./folders.ts";

test("the creator's own folders are counted, each once, and every path is known", () => {
  const home = mkdtempSync(join(tmpdir(), "mivo-counts-"));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const at = (name: string) => join(home, "shows", name);
  for (const name of ["rain", "sample", "damaged"]) writeFolder(at(name), series());
  const file = JSON.parse(readFileSync(join(at("sample"), "mivo.json"), "utf8"));
  writeFileSync(join(at("sample"), "mivo.json"), JSON.stringify({ ...file, sample: true }));
  writeFileSync(join(at("damaged"), "mivo.json"), "{");
  mkdirSync(at("empty"));

  // The closing slash resolves to the same root as "rain", so that folder must count once. Of the
  // rest, the sample is marked as such, the damaged file doesn't parse, "empty" holds no project
  // and "gone" doesn't exist.
  const names = ["rain", "rain/", "sample", "damaged", "empty", "gone"];
  const recent = names.map((name) => ({ root: `${home}/shows/${name}` }));
  const get = (provider: string) => (provider === "runware" ? "the-creators-key" : null);
  const { folders, known, missing } = countedFolders(recent, home, { get });
  expect(folders).toHaveLength(1);
  expect(folders[0]?.productions.length).toBeGreaterThan(0);
  expect(missing).toEqual([at("gone")]);
  expect(known.secrets).toEqual(["the-creators-key"]);
  // Folders that aren't counted still have their paths known, the sample and the missing one among
  // them.
  expect(known.paths).toEqual(
    expect.arrayContaining([home, join(home, "shows"), at("rain"), at("sample"), at("gone")]),
  );
});
