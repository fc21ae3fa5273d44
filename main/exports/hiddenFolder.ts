import { createHash, randomBytes } from "node:crypto";
import { rmSync } from "node:fs";
import { mkdir, readdir, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { folderIdentity } from "../store/projectFolder.ts";
import { exportFailure } from "./failure.ts";

/** The folder that an export fills out of the creator's sight: what they see has never been half written. */

/**
 * Does work with one in the place that the creator chose. What is still in it when the work or the desk ends goes with
 * it. Without `mode`, others may read it as they may there.
 */
export type InHiddenFolder = <Result>(
  into: string,
  work: (folder: string) => Promise<Result>,
  mode?: number,
) => Promise<Result>;

const PREFIX = ".mivo-export-";
/** Longer than any export takes, also on a Mac that was asleep in the middle of it. */
const ABANDONED_MS = 7 * 24 * 60 * 60 * 1000;

export function createHiddenFolders(profile: string): InHiddenFolder {
  const filling = new Set<string>();

  /** What a desk that was killed left there: nobody would find what fills the disk. */
  async function removeAbandoned(into: string, own: string): Promise<void> {
    const left = (await readdir(into)).filter(
      (name) => name.startsWith(PREFIX) && !filling.has(name),
    );
    for (const name of left) {
      const folder = join(into, name);
      // Others may export to the same disk, and only their own desks know whether they still do.
      if (name.startsWith(own) || (await isOld(folder))) {
        // One that another person left may be theirs alone to remove.
        await rm(folder, { recursive: true, force: true }).catch(() => {});
      }
    }
  }

  return async (into, work, mode) => {
    const own = `${PREFIX}${deskId(profile)}-`;
    // Where that fails, the export still has its own folder.
    await removeAbandoned(into, own).catch(() => {});
    const name = `${own}${randomBytes(3).toString("hex")}`;
    const folder = join(into, name);
    const removeNow = () => rmSync(folder, { recursive: true, force: true });
    filling.add(name);
    process.once("exit", removeNow);
    try {
      await mkdir(folder, { mode }).catch((error) => {
        throw exportFailure(error);
      });
      return await work(folder);
    } finally {
      // A later export takes away what can't be removed now.
      await rm(folder, { recursive: true, force: true }).catch(() => {});
      process.off("exit", removeNow);
      filling.delete(name);
    }
  };
}

/** False for one that has gone meanwhile. */
async function isOld(folder: string): Promise<boolean> {
  const found = await stat(folder).catch(() => undefined);
  return found !== undefined && found.mtimeMs < Date.now() - ABANDONED_MS;
}

/** One desk at a time has the profile. Macs may share a name, and a new one has a copy of the old one's profile. */
const deskId = (profile: string): string =>
  createHash("sha256").update(folderIdentity(profile)).digest("hex").slice(0, 16);
