import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { hasRoom } from "./room.ts";

const disk = vi.hoisted(() => ({
  blocks: 0,
  bavail: 0,
  written: (_bytes: number): void => {},
  keepsOpenFiles: false,
}));
vi.mock("node:fs", async (original) => {
  const fs = await original<typeof import("node:fs")>();
  return {
    ...fs,
    statfsSync: () => ({ ...disk, bsize: 1000 }),
    writeFileSync: (_: number, content: Buffer) => disk.written(content.length),
    closeSync(handle: number) {
      disk.keepsOpenFiles = false;
      fs.closeSync(handle);
    },
    rmSync(...[path, options]: Parameters<typeof fs.rmSync>) {
      if (disk.keepsOpenFiles) throw new Error("EBUSY");
      fs.rmSync(path, options);
    },
  };
});

test.each([
  ["has less room is not filled by a trial", 100, 9, undefined, false],
  ["has room is tried", 100, 10, undefined, true],
  ["has room may have none for this user", 100, 10, new Error("EDQUOT"), false],
  ["says nothing of its size is tried", 0, 0, undefined, true],
])("a disk that %s, in a file that no kill leaves behind", (_, blocks, bavail, fault, expected) => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-room-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const trials: [bytes: number, left: string[]][] = [];
  const written = (bytes: number): void => {
    trials.push([bytes, readdirSync(folder)]);
    if (fault) throw fault;
  };
  Object.assign(disk, { blocks, bavail, written });
  expect(hasRoom(folder, 10_000)).toBe(expected);
  expect(trials).toEqual(bavail === 9 ? [] : [[10_000, []]]);
});

test("a disk that removes no open file is tried too, and keeps none", () => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-room-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  Object.assign(disk, { blocks: 0, written: () => {}, keepsOpenFiles: true });
  expect([hasRoom(folder, 10_000), readdirSync(folder)]).toEqual([true, []]);
});
