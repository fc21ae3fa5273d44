import { spawnSync } from "node:child_process";
import {
  closeSync,
  copyFileSync,
  cpSync,
  fsyncSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  readdirSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** Disks whose power a test can cut. */
export interface Disk {
  root: string;
  /**
   * What a power cut leaves, as a folder of its own: one at this moment, or one some seconds later, by when the file
   * system has written down by itself which files there are.
   */
  cut(when: "now" | "later"): string;
  eject(): void;
}

const BYTES = 16 * 1024 * 1024;

const run = (command: string, ...args: string[]): boolean =>
  spawnSync(command, args, { stdio: "ignore" }).status === 0;

/** A file system of its own, in a file that is copied while it is written. Nothing where the machine allows none. */
export function fileSystem(): Disk | undefined {
  const folder = mkdtempSync(join(tmpdir(), "mivo-disk-"));
  const mounted: string[] = [];
  const eject = (): void => {
    for (const root of mounted.splice(0)) run("umount", root);
    rmSync(folder, { recursive: true, force: true });
  };
  const insert = (image: string): string | undefined => {
    const root = `${image}-files`;
    mkdirSync(root);
    // The system is to write nothing by itself while the image is copied, nor to make good what was not synced.
    const options = "loop,commit=300,noauto_da_alloc";
    if (!run("mount", "-o", options, image, root)) return undefined;
    mounted.push(root);
    return root;
  };

  const image = join(folder, "disk");
  writeFileSync(image, "");
  truncateSync(image, BYTES);
  const root = run("mkfs.ext4", "-q", image) ? insert(image) : undefined;
  if (root === undefined) {
    eject();
    return undefined;
  }
  return {
    root,
    cut(when) {
      if (when === "later") {
        const other = openSync(join(root, "other"), "w");
        fsyncSync(other);
        closeSync(other);
      }
      const copy = `${image}-${mounted.length}`;
      copyFileSync(image, copy);
      const left = insert(copy);
      if (left === undefined) throw new Error("The copy of the disk could not be opened.");
      return left;
    },
    eject,
  };
}

/** A folder that loses the content of every file that was not synced, as `isSynced` tells it. */
export function forgetfulFolder(isSynced: (file: string) => boolean): Disk {
  const folder = mkdtempSync(join(tmpdir(), "mivo-disk-"));
  const root = join(folder, "disk");
  mkdirSync(root);
  let cuts = 0;
  return {
    root,
    cut() {
      const left = join(folder, String(++cuts));
      cpSync(root, left, { recursive: true });
      for (const file of readdirSync(root, { recursive: true, encoding: "utf8" })) {
        const path = join(root, file);
        if (statSync(path).isFile() && !isSynced(path)) truncateSync(join(left, file));
      }
      return left;
    },
    eject: () => rmSync(folder, { recursive: true, force: true }),
  };
}
