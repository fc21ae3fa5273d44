import { createHash, randomBytes } from "node:crypto";
import { rmSync } from "node:fs";
import { mkdir, readdir, rm, stat } from "node:fs/promises";
import { hostname, uptime } from "node:os";
import { join } from "node:path";
import { processAlive } from "../store/lockFile.ts";
import { exportFailure } from "./failure.ts";

/** The folder that an export fills out of the creator's sight: what they see has never been half written. */

/** Others may export to the same disk, and nothing here knows whether a process of theirs still runs. */
const MACHINE = createHash("sha256").update(hostname()).digest("hex").slice(0, 8);
const HIDDEN = new RegExp(`^\\.mivo-export-${MACHINE}-(\\d+)-[0-9a-f]{6}$`);

/**
 * Does work with one in the place that the creator chose. What is still in it when the work or the desk ends goes with
 * it. Without `mode`, others may read it as they may there.
 */
export async function inHiddenFolder<Result>(
  into: string,
  work: (folder: string) => Promise<Result>,
  mode?: number,
): Promise<Result> {
  // Where that fails, the export still has its own folder.
  await removeAbandoned(into).catch(() => {});
  const random = randomBytes(3).toString("hex");
  const folder = join(into, `.mivo-export-${MACHINE}-${process.pid}-${random}`);
  await mkdir(folder, { mode }).catch((error) => {
    throw exportFailure(error);
  });
  const removeNow = () => rmSync(folder, { recursive: true, force: true });
  process.once("exit", removeNow);
  try {
    return await work(folder);
  } finally {
    process.off("exit", removeNow);
    // A later export takes away what can't be removed now.
    await rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}

/** Removes what a desk that was killed left there: nobody would find what fills the disk. */
async function removeAbandoned(into: string): Promise<void> {
  for (const name of await readdir(into)) {
    const pid = HIDDEN.exec(name)?.[1];
    const folder = join(into, name);
    if (pid === undefined || (await isInUse(folder, Number(pid)))) continue;
    await rm(folder, { recursive: true, force: true });
  }
}

async function isInUse(folder: string, pid: number): Promise<boolean> {
  if (pid === process.pid) return true;
  if (!processAlive(pid)) return false;
  const { mtimeMs } = await stat(folder);
  // What runs now may have the number of a process from before the Mac was started.
  return mtimeMs > Date.now() - uptime() * 1000;
}
