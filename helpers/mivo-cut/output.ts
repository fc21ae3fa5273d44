import { readdir, rename, rm, stat, writeFile } from "node:fs/promises";
import { uptime } from "node:os";
import { basename, dirname, join } from "node:path";

/** Has a file written beside `out`, which takes its place once it is whole. Until then an earlier one stays. */
export async function writeWhole(
  out: string,
  write: (partial: string) => Promise<void>,
): Promise<void> {
  const partial = partialOf(out, process.pid);
  // Where that fails, writing does too, and says so.
  await removeAbandoned(out).catch(() => {});
  try {
    // A show may come from anybody: through a link of this name another file would be written.
    const begun = rm(partial, { force: true }).then(() => writeFile(partial, ""));
    // A folder that can't be written to shows now, and not when all the work is done.
    await begun.catch(({ code }: NodeJS.ErrnoException) => {
      throw new Error(
        `Nothing can be written to ${dirname(out)} (${code}). Check that the folder is there and not write-protected, then try again.`,
      );
    });
    await write(partial);
    await rename(partial, out);
  } finally {
    await rm(partial, { force: true });
  }
}

const partialOf = (out: string, pid: number): string =>
  join(dirname(out), `.${basename(out)}.${pid}.part`);

/** Removes what a program that was killed had written of the same file: it would fill the disk for good. */
async function removeAbandoned(out: string): Promise<void> {
  const folder = dirname(out);
  for (const name of await readdir(folder)) {
    const pid = Number(/\.(\d+)\.part$/.exec(name)?.[1]);
    const partial = join(folder, name);
    if (partial !== partialOf(out, pid)) continue;
    if (!isRunning(pid) || !(await isOfThisStart(partial))) await rm(partial, { force: true });
  }
}

/** Since the Mac was started last. What runs now may have the number of a program from before. */
async function isOfThisStart(file: string): Promise<boolean> {
  const { mtimeMs } = await stat(file);
  return mtimeMs > Date.now() - uptime() * 1000;
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    // Somebody else's program runs too.
    return (error as NodeJS.ErrnoException).code === "EPERM";
  }
}
