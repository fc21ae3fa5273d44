import { randomBytes } from "node:crypto";
import { closeSync, fsyncSync, mkdirSync, rmSync, statfsSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { openAnew } from "./recordFiles.ts";

const MB = 1024 * 1024;

/**
 * Whether a new file of that size could be written into the folder. A disk that says it has too little room is taken at
 * its word: a trial would fail a movie that is being written there. One that says it has enough may be wrong, as where
 * each has a part of it.
 */
export function hasRoom(folder: string, bytes: number): boolean {
  try {
    mkdirSync(folder, { recursive: true });
    const { blocks, bavail, bsize } = statfsSync(folder);
    // Some disks say nothing of their size.
    if (blocks > 0 && bavail * bsize < bytes) return false;
    const trial = join(folder, ".room");
    const handle = openAnew(trial);
    try {
      // Its room is free again as soon as nobody holds it, also where the desk is killed.
      removeHeld(trial);
      // Some disks would pack zeros into no room at all.
      writeFileSync(handle, Buffer.alloc(bytes, randomBytes(MB)));
      fsyncSync(handle);
      return true;
    } finally {
      closeSync(handle);
      rmSync(trial, { force: true });
    }
  } catch {
    return false;
  }
}

function removeHeld(file: string): void {
  try {
    rmSync(file);
  } catch {
    // Some shared disks remove no file that is open.
  }
}
