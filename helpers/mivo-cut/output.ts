import { rename, rm, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";

/** Has a file written beside `out`, which takes its place once it is whole. Until then an earlier one stays. */
export async function writeWhole(
  out: string,
  write: (partial: string) => Promise<void>,
): Promise<void> {
  const partial = join(dirname(out), `.${basename(out)}.${process.pid}.part`);
  try {
    // A folder that can't be written to shows now, and not when all the work is done.
    await writeFile(partial, "").catch(({ code }: NodeJS.ErrnoException) => {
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
