import { cpSync, mkdirSync, readdirSync, utimesSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { tempFolder } from "../desk/desk.fixture.ts";
import { createHiddenFolders, type InHiddenFolder } from "./hiddenFolder.ts";

/** Begins an export that ends with the test, and answers the name of its folder. */
function begin(inHiddenFolder: InHiddenFolder, into: string): Promise<string> {
  const end = new Promise<void>((resolve) => onTestFinished(() => resolve()));
  return new Promise((resolve) => {
    void inHiddenFolder(into, async (folder) => {
      writeFileSync(join(folder, "episode.mp4"), "mov");
      resolve(basename(folder));
      await end;
    });
  });
}

test("what a killed desk left goes with its next export, and no folder that an export fills", async () => {
  const [disk, profile, migrated] = [tempFolder(), tempFolder(), tempFolder()];
  await begin(createHiddenFolders(profile), disk);
  // The profile of a new Mac is often a copy of the old one's. Both run on this machine, so that its name tells nothing.
  cpSync(profile, migrated, { recursive: true, preserveTimestamps: true });
  const other = await begin(createHiddenFolders(migrated), disk);

  const restarted = createHiddenFolders(profile);
  const running = await begin(restarted, disk);
  expect(readdirSync(disk).sort()).toEqual([other, running].sort());
  await restarted(disk, async () => {});
  expect(readdirSync(disk).sort()).toEqual([other, running].sort());
});

test("what no desk knows as its own goes once it is a week old", async () => {
  const disk = tempFolder();
  const leave = (name: string, days: number) => {
    mkdirSync(join(disk, name));
    const then = Date.now() / 1000 - days * 86_400;
    utimesSync(join(disk, name), then, then);
    return name;
  };
  const recent = leave(".mivo-export-0a1b2c3d-411-0a1b2c", 6);
  leave(".mivo-export-0a1b2c3d-411-1a1b2c", 8);
  const shown = leave("Harbour Lights - 1 - The Bell", 8);
  await createHiddenFolders(tempFolder())(disk, async () => {});
  expect(readdirSync(disk)).toEqual([recent, shown]);
});
