import { mkdtemp, rm } from "node:fs/promises";
import { join } from "node:path";

/** Does work that needs files of its own, in a folder that is there for as long as the work goes on. */
export async function inWorkFolder<Result>(
  temp: string,
  name: string,
  work: (folder: string) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(join(temp, `mivo-${name}-`));
  try {
    return await work(folder);
  } finally {
    // The system clears what is left: that says nothing of the work.
    await rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}
